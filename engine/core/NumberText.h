// Whole numbers as the player's language writes them: "1,250,000", "1.250.000", "1 250 000" or "12,50,000".
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

struct NumberMarks {
    std::string_view group = ",", point = ".";
    std::size_t groupSize = 3;  // digits; the last group always has three
};

// Needs no memory, so that a label can count with it.
class NumberText {
public:
    static inline NumberMarks marks;  // of the language that shows

    // Before the number may stand a sign of a few letters: "+1,200".
    explicit NumberText(std::int64_t number, std::string_view sign = {}, const NumberMarks& marks = NumberText::marks);

    operator std::string_view() const { return {_text, _length}; }

    // With decimals: "1.5" is "1,5" in half of the world.
    static std::string WithPoint(std::string plain);

private:
    void Add(std::string_view part);

    char _text[64];
    std::size_t _length = 0;
};

}  // namespace engine
