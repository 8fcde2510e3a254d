// Guards chance: the same seed gives the same game, on every machine, and no result is favoured.
#include <array>
#include <limits>

#include <gtest/gtest.h>

#include "engine/core/Random.h"

using namespace engine;

TEST(Random, TheSameSeedGivesTheSameNumbersForever) {
    Random random(0);  // the published first results of the generator and its seeding
    for (const std::uint64_t expected : {0x99EC5F36CB75F2B4u, 0xBF6E1F784956452Au, 0x1A5F849D4933E6E0u})
        EXPECT_EQ(random(), expected);
}

TEST(Random, ReachesBothEndsAndStaysInside) {
    Random random(1);
    std::array<int, 5> hits{};
    for (int i = 0; i < 5000; ++i) {
        ++hits.at(std::size_t(random.Whole(-2, 2) + 2));
        const float between = random.Between(-1, 3);
        EXPECT_TRUE(between >= -1 && between <= 3);
        EXPECT_LT(random.Unit(), 1);
    }
    for (const int count : hits) EXPECT_NEAR(count, 1000, 150);
    EXPECT_EQ(random.Whole(4, 4), 4);
    constexpr auto kLowest = std::numeric_limits<std::int64_t>::min(), kHighest = std::numeric_limits<std::int64_t>::max();
    EXPECT_NE(random.Whole(kLowest, kHighest), random.Whole(kLowest, kHighest));
}

TEST(Random, ShufflesEveryOrderAlike) {
    Random random(2);
    std::array<int, 6> orders{};
    for (int i = 0; i < 6000; ++i) {
        std::array items{0, 1, 2};
        random.Shuffle(std::span<int>(items));
        ++orders[std::size_t(items[0] * 2 + (items[1] > items[2]))];
    }
    for (const int count : orders) EXPECT_NEAR(count, 1000, 150);
}
