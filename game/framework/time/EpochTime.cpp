#include "game/framework/time/EpochTime.h"

namespace Taplo {

static const DateTime kEpoch = DateTime::UnixEpoch();

DateTime EpochTime::FromEpochSeconds(std::int32_t seconds) { return kEpoch + std::chrono::seconds(seconds); }

std::int32_t EpochTime::ToEpochSeconds(DateTime time) {
    return std::int32_t(std::chrono::duration_cast<std::chrono::seconds>(time.ToUniversalTime() - kEpoch).count());
}

int EpochTime::MonthsBetween(DateTime a, DateTime b) { return a < b ? 0 : 12 * (a.Year() - b.Year()) + a.Month() - b.Month(); }

}  // namespace Taplo
