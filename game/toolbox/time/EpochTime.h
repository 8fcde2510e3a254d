// Unix seconds, cutting fractions off, and spans between dates.
#pragma once

#include <cstdint>

#include "game/framework/time/DateTime.h"

namespace Taplo {

struct EpochTime {
    static DateTime FromEpochSeconds(std::int64_t seconds);
    static std::int64_t ToEpochSeconds(DateTime time);
    static TimeSpan NonNegativeSpan(DateTime a, DateTime b) { return a > b ? a - b : TimeSpan(); }
    static int MonthsBetween(DateTime a, DateTime b);  // whole calendar months from b to a; 0 when a is the earlier one
};

}  // namespace Taplo
