#include "game/framework/time/TimeStampUtil.h"

#include <cmath>

namespace Taplo {

static const DateTime kEpoch(1970, 1, 1, {}, DateTime::Kind::Utc);

std::int64_t TimeStampUtil::ToUnixSeconds(DateTime time) {
    const DateTime moment = time == DateTime() ? DateTime::UtcNow() : time.ToUniversalTime();
    return std::int64_t(std::nearbyint(std::chrono::duration<double>(moment - kEpoch).count()));
}

DateTime TimeStampUtil::FromUnixSeconds(std::int64_t seconds) { return (kEpoch + std::chrono::seconds(seconds)).ToLocalTime(); }

}  // namespace Taplo
