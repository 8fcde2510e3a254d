#include "engine/core/NumberText.h"

#include <charconv>
#include <iterator>

namespace engine {

NumberText::NumberText(std::int64_t number, std::string_view sign, const NumberMarks& marks) {
    constexpr std::size_t kLongestSign = 8, kLast = 3;
    char plain[24];
    std::string_view digits(plain, std::size_t(std::to_chars(plain, std::end(plain), number).ptr - plain));
    Add(sign.substr(0, kLongestSign));
    if (number < 0) {
        Add("-");
        digits.remove_prefix(1);
    }
    for (std::size_t left = digits.size(); left > 0; --left) {
        const bool isGroupStart = left >= kLast && (left - kLast) % marks.groupSize == 0;
        if (isGroupStart && left < digits.size()) Add(marks.group);
        Add(digits.substr(digits.size() - left, 1));
    }
}

void NumberText::Add(std::string_view part) { _length += part.copy(_text + _length, std::size(_text) - _length); }

std::string NumberText::WithPoint(std::string plain) {
    if (const std::size_t point = plain.find('.'); point != plain.npos) plain.replace(point, 1, marks.point);
    return plain;
}

}  // namespace engine
