// Between dates and Unix seconds, the form in which the game stores moments.
#pragma once

#include <cstdint>

#include "game/framework/time/DateTime.h"

namespace Taplo {

struct TimeStampUtil {
    // To the nearest second, halves to the even one. The default date stands for now.
    static std::int64_t ToUnixSeconds(DateTime time = {});
    static DateTime FromUnixSeconds(std::int64_t seconds);  // local time
    static std::int64_t StartOfTomorrow() { return ToUnixSeconds(DateTime::Today() + std::chrono::days(1)); }
};

}  // namespace Taplo
