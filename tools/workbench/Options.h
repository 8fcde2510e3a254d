// The words that follow a command: options such as "--size 1080x2400", and words that stand by themselves.
//
//     const int boards = options.Number("--levels", 30);
//     const std::string file = options.Next("a file");
//     options.End();
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace workbench {

struct WrongUse : std::runtime_error {
    using runtime_error::runtime_error;
};

// Each operation takes its words away and throws WrongUse when they make no sense. Options are asked for before other words.
class Options {
public:
    explicit Options(std::vector<std::string> words) : _words(std::move(words)) {}

    bool Flag(std::string_view name);
    std::string Text(std::string_view name);           // empty when it was not given
    int Number(std::string_view name, int otherwise);  // from 1 on
    float Seconds(std::string_view name, float otherwise);
    void Size(int& width, int& height);  // both stay when it was not given

    std::string Next(std::string_view what);
    int NextNumber(std::string_view what, int least = 0);
    float NextSeconds();
    std::string Rest();  // all that is left, in one piece
    void End() const;    // whatever is left is a mistake

private:
    std::optional<std::string> Take(std::string_view name);

    std::vector<std::string> _words;
};

}  // namespace workbench
