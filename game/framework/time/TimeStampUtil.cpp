#include "game/framework/time/TimeStampUtil.h"

#include <cmath>

namespace Taplo {

static const DateTime kEpoch = DateTime::UnixEpoch();

std::int64_t TimeStampUtil::ToUnixSeconds(DateTime time) {
    const DateTime moment = time == DateTime() ? DateTime::UtcNow() : time.ToUniversalTime();
    return std::int64_t(std::nearbyint(std::chrono::duration<double>(moment - kEpoch).count()));
}

DateTime TimeStampUtil::FromUnixSeconds(std::int64_t seconds) { return (kEpoch + std::chrono::seconds(seconds)).ToLocalTime(); }

}  // namespace Taplo
