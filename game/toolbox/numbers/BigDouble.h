// Numbers that no double can hold: fifteen digits times a power of ten. 1.5E+40 is BigDouble(1.5, 40).
//
// Sums, products and the like are good to the last digit or two. What is no number, x / 0 or the root of -1, throws
// std::range_error, and so does what even this type cannot hold; what is too small for it is ZERO.
#pragma once

#include <compare>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace Taplo {

struct BigDouble {
    // To be read. Whatever a number comes from, 1 <= |numerator| < 10; only ZERO has none.
    std::int64_t exponent = std::numeric_limits<std::int64_t>::min();
    double numerator = 0;

    static const BigDouble ZERO;

    constexpr BigDouble() = default;
    BigDouble(double numerator, std::int64_t exponent = 0) : BigDouble(Normalize(numerator, exponent)) {}

    static BigDouble Parse(std::string_view text);  // "12345", "1.5E+20"; throws std::invalid_argument when it is none
    std::string Format(int plainLimit = 31) const;  // as Parse reads it, from 10^plainLimit on always with its exponent

    static BigDouble Pow(const BigDouble& value, double power);
    static BigDouble Sqrt(const BigDouble& value);

    friend BigDouble operator-(const BigDouble& a) { return {-a.numerator, a.exponent}; }
    friend BigDouble operator+(const BigDouble& a, const BigDouble& b);
    friend BigDouble operator-(const BigDouble& a, const BigDouble& b) { return a + -b; }
    friend BigDouble operator*(const BigDouble& a, const BigDouble& b);
    friend BigDouble operator/(const BigDouble& a, const BigDouble& b);

    friend bool operator==(const BigDouble& a, const BigDouble& b) = default;
    friend std::partial_ordering operator<=>(const BigDouble& a, const BigDouble& b);

private:
    using WideExponent = __int128;  // of a result that may not fit
    static BigDouble Normalize(double numerator, WideExponent exponent);
};

inline constexpr BigDouble BigDouble::ZERO;

}  // namespace Taplo
