// Numbers from outside: from files, answers and typed words. What does not fit is refused, never bent until it does.
#pragma once

#include <charconv>
#include <cmath>
#include <string_view>
#include <type_traits>

namespace engine {

// The whole text as one number. False when it is none, has no end or is too large; `into` stays as it was then.
template <class Number>
bool ReadNumber(std::string_view text, Number& into, int base = 10) {
    const char* const end = text.data() + text.size();
    Number number{};
    std::from_chars_result read;
    if constexpr (std::is_integral_v<Number>)
        read = std::from_chars(text.data(), end, number, base);
    else
        read = std::from_chars(text.data(), end, number);
    if (read.ec != std::errc() || read.ptr != end || !std::isfinite(double(number))) return false;
    into = number;
    return true;
}

}  // namespace engine
