// Guards the moments that records keep: seconds by the local clock, in every zone and beyond the year 2038.
#include <limits>

#include <gtest/gtest.h>

#include "game/data/TimeUtil.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;
using namespace std::chrono_literals;

TEST(TimeUtil, CountsByTheLocalClock) {
    struct Case {
        const char *what, *zone;
        double now;
        std::int64_t local, midnight;
    };
    const Case cases[] = {
        {"a zone without summer time counts as Unix seconds do", "CST-8", 1710055800, 1710055800, 1710086400},
        {"summer time is an hour ahead", "EST5EDT,M3.2.0,M11.1.0", 1719849600.75, 1719853200, 1719896400},
        {"at midnight the next one is a day away", "UTC0", 1735603200, 1735603200, 1735689600},
        {"a leap year's last February night", "UTC0", 1709164799, 1709164799, 1709164800},
        {"after January 2038", "UTC0", 4102444799, 4102444799, 4102444800},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        const TimeZone zone(test.zone);
        const FrameworkStage stage(test.now);
        EXPECT_EQ(TimeUtil::NowUnixSeconds(), std::int64_t(test.now));
        EXPECT_EQ(TimeUtil::ToLocalSeconds(DateTime::Now()), test.local);
        EXPECT_EQ(TimeUtil::NextMidnightSeconds(), test.midnight);
        EXPECT_FALSE(TimeUtil::IsPast(test.local));
        EXPECT_TRUE(TimeUtil::IsPast(test.local - 1));
        EXPECT_TRUE(TimeUtil::IsPast(0));
        EXPECT_EQ(TimeUtil::FromLocalSeconds(test.midnight), DateTime::Today() + 24h);
    }
}

TEST(TimeUtil, MakesADateOfEveryNumber) {
    const TimeZone zone("EST5EDT,M3.2.0,M11.1.0");
    EXPECT_EQ(TimeUtil::FromLocalSeconds(0), DateTime(1969, 12, 31, 19h));
    EXPECT_EQ(TimeUtil::FromLocalSeconds(std::numeric_limits<std::int64_t>::max()).Year(), 9999);
    EXPECT_EQ(TimeUtil::FromLocalSeconds(std::numeric_limits<std::int64_t>::min()).Year(), 1);
}
