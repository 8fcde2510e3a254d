// What time it is at the payment server.
#pragma once

#include "game/data/TimeUtil.h"

namespace Taplo {

struct ServerClock {
    std::int64_t serverTime = 0, localTime = 0;  // Unix seconds of the last answer; 0 before the first
    std::int64_t offset = 0;                     // from the device's clock to the server's

    // False for a moment that no date can have.
    bool Set(std::int64_t unixSeconds) {
        constexpr std::int64_t kEnd = 253'370'764'800;  // the year 9999 begins
        if (unixSeconds < 0 || unixSeconds >= kEnd) return false;
        serverTime = unixSeconds;
        localTime = TimeUtil::NowUnixSeconds();
        offset = serverTime - localTime;
        return true;
    }
    std::int64_t UnixNow() const { return TimeUtil::NowUnixSeconds() + offset; }
    DateTime Now() const { return DateTime::Now() + std::chrono::seconds(offset); }
};

}  // namespace Taplo
