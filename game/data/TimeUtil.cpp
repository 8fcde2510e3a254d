#include "game/data/TimeUtil.h"

#include <algorithm>

#include "game/framework/time/TimeStampUtil.h"

namespace Taplo {

namespace {

using std::chrono::seconds;

const DateTime kEpoch = DateTime::UnixEpoch();

std::int64_t WholeSeconds(TimeSpan span) { return std::chrono::duration_cast<seconds>(span).count(); }

}  // namespace

std::int64_t TimeUtil::NowUnixSeconds() { return TimeStampUtil::Now(); }

int TimeUtil::SecondsUntil(std::int64_t& unixSeconds, int longest) {
    const std::int64_t now = NowUnixSeconds();
    unixSeconds = std::clamp(unixSeconds, now, now + longest);
    return int(unixSeconds - now);
}

std::int64_t TimeUtil::ToLocalSeconds(DateTime time) { return WholeSeconds(time - kEpoch.ToLocalTime()); }

DateTime TimeUtil::FromLocalSeconds(std::int64_t localSeconds) {
    // A damaged number becomes a date that exists, a day within the ends of the calendar.
    static const std::int64_t first = WholeSeconds(DateTime(1, 1, 2) - kEpoch),
                              last = WholeSeconds(DateTime(9999, 12, 30) - kEpoch);
    return kEpoch.ToLocalTime() + seconds(std::clamp(localSeconds, first, last));
}

}  // namespace Taplo
