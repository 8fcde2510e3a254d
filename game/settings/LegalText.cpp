#include "game/settings/LegalText.h"

#include <fmt/format.h>

namespace Taplo {

namespace {

const std::string* Find(const LegalFacts& facts, std::string_view name) {
    const auto found = facts.find(name);
    return found == facts.end() || found->second.empty() ? nullptr : &found->second;
}

std::string Filled(std::string_view text, const LegalFacts& facts) {
    std::string filled;
    for (std::size_t begin; (begin = text.find('{')) != text.npos;) {
        const std::size_t end = text.find('}', begin);
        if (end == text.npos) break;
        const std::string_view name = text.substr(begin + 1, end - begin - 1);
        const std::string* fact = Find(facts, name);
        filled += text.substr(0, begin);
        filled += fact ? *fact : fmt::format("<color=#e8404e><b>[{} is missing]</b></color>", name);
        text.remove_prefix(end + 1);
    }
    return filled.append(text);
}

// The next paragraph in one line.
std::string TakeParagraph(std::string_view& text) {
    std::string paragraph;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty() && !paragraph.empty()) break;
        if (line.empty() || line.starts_with('#')) continue;
        if (!paragraph.empty()) paragraph += ' ';
        paragraph += line;
    }
    return paragraph;
}

}  // namespace

std::vector<std::string> FillLegalText(std::string_view text, const LegalFacts& facts, int headingSize) {
    std::vector<std::string> elements(1);
    std::string_view gap;
    for (std::string taken; !(taken = TakeParagraph(text)).empty();) {
        std::string_view paragraph = taken;
        if (paragraph == "---") {
            elements.emplace_back();
            gap = "";
            continue;
        }
        if (paragraph.front() == '?' || paragraph.front() == '!') {
            const std::size_t end = paragraph.find(' ');
            if (bool(Find(facts, paragraph.substr(1, end - 1))) != (paragraph.front() == '?')) continue;
            paragraph.remove_prefix(end + 1);
        }
        elements.back() += gap;
        gap = "\n\n";
        if (paragraph.starts_with("= ")) {
            elements.back() += fmt::format("<size={}><color=#7c3aed><b>{}</b></color></size>", headingSize, paragraph.substr(2));
            gap = "\n";
        } else if (paragraph.starts_with("* ")) {
            elements.back() += "<color=#d97716><b>·</b></color>  " + Filled(paragraph.substr(2), facts);
        } else {
            elements.back() += Filled(paragraph, facts);
        }
    }
    return elements;
}

}  // namespace Taplo
