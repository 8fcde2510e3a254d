#include "game/framework/time/TimeStampUtil.h"

#include <cmath>

#include "engine/core/Clock.h"

namespace Taplo {

static const DateTime kEpoch = DateTime::UnixEpoch();

std::int64_t TimeStampUtil::Now() { return std::int64_t(std::floor(engine::The<engine::Clock>().UnixSeconds())); }

std::int64_t TimeStampUtil::ToUnixSeconds(DateTime time) {
    const DateTime moment = time == DateTime() ? DateTime::UtcNow() : time.ToUniversalTime();
    return std::int64_t(std::nearbyint(std::chrono::duration<double>(moment - kEpoch).count()));
}

DateTime TimeStampUtil::FromUnixSeconds(std::int64_t seconds) { return (kEpoch + std::chrono::seconds(seconds)).ToLocalTime(); }

}  // namespace Taplo
