// Between dates and Unix seconds, the form in which the game stores moments.
#pragma once

#include <cstdint>

#include "game/framework/time/DateTime.h"

namespace Taplo {

struct TimeStampUtil {
    // The last whole second: who asks whether a moment has come must not hear of it early.
    static std::int64_t Now();
    // To the nearest second, halves to the even one. The default date stands for now, which may be half a second ahead.
    static std::int64_t ToUnixSeconds(DateTime time = {});
    static DateTime FromUnixSeconds(std::int64_t seconds);  // local time
    static std::int64_t StartOfTomorrow() { return ToUnixSeconds(DateTime::Today() + std::chrono::days(1)); }
};

}  // namespace Taplo
