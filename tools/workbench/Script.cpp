#include "tools/workbench/Script.h"

#include <cctype>
#include <sstream>

namespace workbench {

std::vector<ScriptLine> ReadScript(std::string_view text) {
    std::vector<ScriptLine> script;
    std::istringstream lines{std::string(text)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream stream(line);
        std::vector<std::string> words;
        for (std::string word; stream >> word && word[0] != '#';) words.push_back(word);
        if (words.empty()) continue;

        const bool isFilmed = words[0] == "film";
        if (isFilmed) words.erase(words.begin());
        if (words.empty() || std::isdigit(words[0][0])) words.insert(words.begin(), "wait");
        const std::string deed = words[0];
        words.erase(words.begin());
        script.push_back({number, isFilmed, deed, Options(std::move(words))});
    }
    return script;
}

}  // namespace workbench
