// Guards the numbers that have no end: how they calculate, compare and are written.
#include <cmath>
#include <functional>
#include <limits>
#include <locale>
#include <stdexcept>

#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "game/toolbox/numbers/BigInteger.h"
#include "game/toolbox/numbers/IBigNode.h"
#include "game/toolbox/numbers/NumberSuffixTable.h"
#include "tests/engine/Soak.h"
#include "tests/game/Exact.h"

namespace Taplo {
namespace {

constexpr std::int64_t kLargest = std::numeric_limits<std::int64_t>::max(), kSmallest = std::numeric_limits<std::int64_t>::min();
constexpr double kUnit = 0x1p-53;  // by how much a double is rounded, in parts of it

TEST(BigDouble, HasOneDigitBeforeThePoint) {
    const struct {
        BigDouble number;
        double numerator;
        std::int64_t exponent;
    } cases[] = {
        {250, 2.5, 2},
        {0.004, 4, -3},
        {-10, -1, 1},
        {10, 1, 1},
        {12345, 1.2345000000000002, 4},  // each step by 0.1 rounds
        {{0, 12}, 0, kSmallest},
        {{-0.0, 5}, 0, kSmallest},
        {{1, kLargest}, 1, kLargest},
        {{0.5, kSmallest}, 0, kSmallest},
        {BigDouble::Sqrt({9, -3}), 3 * 3.16227766016838, -2},
        {BigDouble::Sqrt({4, 3}), 2 * 3.16227766016838, 1},
        {BigDouble::Pow(2, 10), 1.0240000000000002, 3},
        {BigDouble::Pow({-2, 100}, 3), -8, 300},
        {BigDouble::Pow({1, kLargest}, -1), 1, -kLargest},
        {BigDouble::Pow(0, 2), 0, kSmallest},
        {BigDouble::Pow(0, 0), 1, 0},
        {BigDouble(1, 400) + 1, 1, 400},
        {BigDouble(7, kLargest) - BigDouble(7, kLargest), 0, kSmallest},
        {BigDouble::ZERO * BigDouble(5, kSmallest), 0, kSmallest},
        {BigDouble::ZERO / BigDouble(5, kLargest), 0, kSmallest},
        {BigDouble(1, kSmallest) * BigDouble(1, -1), 0, kSmallest},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(test.number.numerator, test.numerator);
        EXPECT_EQ(test.number.exponent, test.exponent);
    }
}

TEST(BigDouble, TellsWhenThereIsNoResult) {
    const double infinity = std::numeric_limits<double>::infinity();
    const std::function<BigDouble()> cases[] = {
        [] { return BigDouble(1) / 0; },
        [] { return BigDouble(0) / 0; },
        [] { return BigDouble(1, kLargest) * 10; },
        [] { return BigDouble(1, kLargest) / BigDouble(1, kSmallest); },
        [] { return BigDouble::Sqrt(-1); },
        [] { return BigDouble::Pow(0, -1); },
        [] { return BigDouble::Pow(-8, 1.5); },
        [] { return BigDouble::Pow({9, 9}, 1e300); },
        [&] { return BigDouble::Pow(9, infinity); },
        [&] { return BigDouble(infinity); },
        [] { return BigDouble(std::nan("")); },
    };
    for (const auto& calculate : cases) EXPECT_THROW(calculate(), std::range_error) << &calculate - cases;
    EXPECT_THROW(BigInteger(BigDouble(1, 1'000'000'000'000)), std::range_error);
    EXPECT_EQ(BigInteger(BigDouble(1, -1'000'000'000'000)), 0);
    for (const auto& [number, whole] : {std::pair(2.5, 2), {3.5, 4}, {-7, -7}, {16777216, 16777216}, {1e-9, 0}})
        EXPECT_EQ(BigInteger(number).ToInt(), whole);
    for (const double number : {2147483648.0, -3e9, 1e99}) EXPECT_THROW(BigInteger(number).ToInt(), std::range_error);
}

TEST(BigDouble, Orders) {
    const BigDouble rising[] = {{-1, 400}, -5000, -70, -7, {-1, -400}, 0, {1, -400}, 7, 70, 5000, {1, 400}};
    for (const auto& a : rising)
        for (const auto& b : rising) {
            EXPECT_EQ(a < b, &a < &b);
            EXPECT_EQ(a == b, &a == &b);
            EXPECT_EQ(a >= b, &a >= &b);
        }
}

TEST(BigDouble, IsWrittenAndRead) {
    const std::pair<BigDouble, const char*> cases[] = {
        {0, "0"},
        {12345, "12345"},
        {-0.25, "-0.25"},
        {{1, 20}, "1E+20"},
        {{1, 23}, "1E+23"},
        {{1, 31}, "1E+31"},
        {{1, -31}, "1E-31"},
        {{1.5, 40}, "1.5E+40"},
        {{2, -35}, "2E-35"},
        {{-3, kLargest}, "-3E+9223372036854775807"},
    };
    for (const auto& [number, text] : cases) {
        EXPECT_EQ(number.Format(), text);
        EXPECT_EQ(BigDouble::Parse(text).Format(400), text);
    }
    EXPECT_EQ(BigDouble::Parse("3E-2"), BigDouble(3, -2));
    for (const char* text : {"", "E5", "5E", "1.5E+", "1E+-5", "1E2.5", "12,345", "five", "nan", "1E99999999999999999999"})
        EXPECT_THROW(BigDouble::Parse(text), std::invalid_argument) << text;
}

// Whoever writes or reads numbers by the process's locale gives itself away.
class CommaLocale {
public:
    CommaLocale() : _before(std::locale::global(std::locale(std::locale::classic(), new Comma))) {}
    ~CommaLocale() { std::locale::global(_before); }

private:
    struct Comma : std::numpunct<char> {
        char do_decimal_point() const override { return ','; }
        char do_thousands_sep() const override { return '.'; }
        std::string do_grouping() const override { return "\3"; }
    };
    std::locale _before;
};

TEST(NumberSuffixTable, ShowsThreeDigitsAndAName) {
    const CommaLocale locale;
    const std::pair<BigDouble, const char*> cases[] = {
        {0, "0"},
        {0.5, "0.0"},
        {-0.5, "0.0"},
        {5, "5"},
        {50, "50"},
        {500, "500"},
        {5.678, "5.68"},
        {567.8, "568"},
        {1234, "1.23K"},
        {-1234, "-1.23K"},
        {9999, "10.00K"},
        {12345, "12.3K"},
        {123456, "123K"},
        {999999, "1000K"},
        {1.5e6, "1.50M"},
        {{1, 15}, "1.00aa"},
        {{1, 90}, "1.00zz"},
        {{1, 93}, "1.00Aa"},
        {{1, 93 + 3 * 25}, "1.00Az"},
        {{1, 93 + 3 * 26}, "1.00Ba"},
        {{1, 93 + 3 * 675}, "1.00Zz"},
        {{1, 93 + 3 * 676}, "1.00AAa"},
        {{1, 93 + 3 * 701}, "1.00AAz"},
        {{1, 93 + 3 * 702}, "1.00ABa"},
        {{1, 93 + 3 * (676 + 676 * 26)}, "1.00AAAa"},
    };
    for (const auto& [number, text] : cases) EXPECT_EQ(NumberSuffixTable::Format(number, 2), text);
    EXPECT_EQ(NumberSuffixTable::Format(1234.5678, 6), "1.234568K");
    for (const int decimals : {1, 16}) EXPECT_THROW(NumberSuffixTable::Format(0, decimals), std::invalid_argument);
}

TEST(BigInteger, ShowsWhatThePlayerHas) {
    const CommaLocale locale;
    const struct {
        BigInteger number;
        const char *text, *finer, *whole;
    } cases[] = {
        {0, "0", "0", "0"},
        {0.5, "0", "0", "0"},
        {12, "12", "12", "12"},
        {12.7, "12", "12.7", "12"},
        {12.345, "12", "12.34", "12"},
        {12.3456, "12", "12.35", "12"},
        {123.456, "123", "123.5", "123"},
        {999.9, "999", "999.9", "999"},
        {1234, "1.2K", "1.23K", "1.23K"},
        {-1234, "-1.3K", "-1.24K", "-1.24K"},
        {56789, "56.7K", "56.78K", "56.78K"},
        {123456, "123.4K", "123.4K", "123.4K"},
        {{1, 90}, "1zz", "1zz", "1zz"},
        {{1, 93}, "1.00E93", "1.00E93", "1.00E93"},
        {BigInteger("12345"), "12.3K", "12.34K", "12.34K"},
        {BigInteger("-5"), "-5", "-5", "-5"},
        {BigInteger("1.5E+20"), "150bb", "150bb", "150bb"},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(test.number.ToText(), test.text);
        EXPECT_EQ(test.number.ToText(false), test.finer);
        EXPECT_EQ(test.number.ToText(true), test.whole);
    }
    for (int coins = 1; coins < 1000; ++coins) EXPECT_EQ(BigInteger(coins).ToText(), std::to_string(coins));
    EXPECT_THROW(BigInteger("five"), std::invalid_argument);
}

TEST(BigInteger, CountsWholeAmountsAsEqual) {
    EXPECT_TRUE(BigInteger(1.5) == 2 && BigInteger(1.5) < 2);
    EXPECT_FALSE(BigInteger(3) == 2);
    EXPECT_TRUE(BigInteger(3) > 2 && BigInteger(-3) < 2 && BigInteger(1, 40) > BigInteger(9, 39));
    EXPECT_EQ(BigInteger::Abs(-7), 7);
    EXPECT_EQ((BigInteger(9.99999999, 3).e), 4);
}

// The bounds are those of the types: every step that rounds a double costs up to kUnit, a tenth in it half a unit more, and a
// power of the C library two. A BigInteger rounds once more, to a float.
template <class Number>
void CompareWithExact(std::int64_t farthest, double ownRounding) {
    const auto exact = [](const Number& number) {
        const BigDouble same(number);
        return same == BigDouble::ZERO ? Exact(0) : Exact(same.numerator, same.exponent);
    };
    const auto areNear = [&](const Exact& result, const Exact& wanted, const Exact& scale, double units) {
        return (result - wanted).Abs() <= wanted.Abs() * Exact(ownRounding) + scale.Abs() * Exact(units * kUnit);
    };
    engine::Dice dice(1);
    const auto draw = [&](std::int64_t lowest, std::int64_t highest) {
        const double sign = dice.Whole(0, 1) ? 1 : -1;
        return Number(BigDouble(sign * (1 + 9 * dice.Unit()), dice.Whole(lowest, highest)));
    };
    for (int rounds = Soak::Rounds(4000, 200'000); rounds > 0; --rounds) {
        const Number a = draw(-farthest, farthest), b = draw(-farthest, farthest);
        const std::int64_t place = BigDouble(a).exponent;
        const Number near = draw(place - 20, place + 20), almost = a * Number(1 + 1e-5 * dice.Unit());
        const Exact x = exact(a), y = exact(b);
        SCOPED_TRACE(fmt::format("{} and {}, {}", BigDouble(a).Format(), BigDouble(b).Format(), BigDouble(near).Format()));
        ASSERT_EQ(a <= near, x <= exact(near));
        ASSERT_TRUE(areNear(exact(a * b), x * y, x * y, 2.5));
        ASSERT_TRUE(areNear(exact(a / b) * y, x, x, 2));
        ASSERT_TRUE(areNear(exact(a + near), x + exact(near), x.Abs() + exact(near).Abs(), 5.5));
        ASSERT_TRUE(areNear(exact(a - almost), x - exact(almost), x.Abs() + exact(almost).Abs(), 5.5));

        const int power = int(dice.Whole(1, 12));
        const Number far = draw(-farthest / 12, farthest / 12), base = draw(-1000, 1000), size = base * base;
        ASSERT_TRUE(areNear(exact(Number::Pow(far, -power)) * exact(far).Power(power), Exact(1), Exact(1), 5 + 1.5 * 12))
            << power;
        const Exact fourth = exact(Number::Pow(size, power / 4.0)).Power(4), wanted = exact(size).Power(power);
        ASSERT_TRUE(areNear(fourth, wanted, wanted, 4 * (5 + 1.5 * 4 + ownRounding / kUnit))) << power;
    }
}

TEST(BigDouble, AgreesWithExactNumbers) {
    CompareWithExact<BigDouble>(kLargest / 2 - 100, 0);
    engine::Dice dice(2);
    for (int rounds = Soak::Rounds(4000, 200'000); rounds > 0; --rounds) {
        const BigDouble number(1 + 9 * dice.Unit(), dice.Whole(-kLargest, kLargest)), root = BigDouble::Sqrt(number);
        const Exact square = Exact(root.numerator, root.exponent).Power(2), wanted(number.numerator, number.exponent);
        ASSERT_LE((square - wanted).Abs(), wanted * Exact(2 * 5.6 * kUnit)) << number.Format();
    }
}

TEST(BigInteger, AgreesWithExactNumbers) {
    CompareWithExact<BigInteger>(std::numeric_limits<std::int32_t>::max() / 2 - 100, 0x1p-24);
}

TEST(BigNumberNodes, FollowWhatTheyAreMadeOf) {
    const auto box = [](double value) { return std::make_shared<BigIntegerBox>(value); };
    const auto a = box(3), b = box(4), c = box(5), d = box(-1);
    const BigNode inner = std::make_shared<BigSumNode>(BigNodes{b, c});
    const BigSumNode sum({a, inner, d});
    const BigProductNode product({a, inner});
    EXPECT_EQ(sum.Parts(), (BigNodes{a, b, c, d}));
    EXPECT_EQ(sum.Value().ToText(), "11");
    EXPECT_EQ(product.Value().ToText(), "27");
    b->SetValue(BigInteger(1, 30));
    EXPECT_EQ(sum.Value().ToText(), "1ff");
    EXPECT_EQ(product.Value().ToText(), "3ff");

    EXPECT_EQ(BigReciprocalNode(box(4)).Value().ToFloat(), 0.25f);
    EXPECT_EQ(BigPowerNode(box(2), box(10)).Value().ToFloat(), 1024);
    EXPECT_EQ(BigPowerNode(box(2), box(-1)).Value().ToFloat(), 0.5f);
    EXPECT_EQ(BigNegateNode(std::make_shared<BigNegateNode>(a)).Value().ToFloat(), 3);
    EXPECT_EQ(BigSumNode({a}).Value().ToFloat(), 3);
    EXPECT_THROW(BigSumNode({std::make_shared<BigSumNode>(BigNodes{})}).Value(), std::logic_error);
    EXPECT_THROW(BigProductNode({}).Value(), std::logic_error);
    EXPECT_THROW(BigReciprocalNode(box(0)).Value(), std::range_error);
    EXPECT_THROW(BigPowerNode(a, std::make_shared<BigIntegerBox>(BigInteger(1, 40))).Value(), std::range_error);
}

}  // namespace
}  // namespace Taplo
