// A clock that can be corrected, and conversions of dates for whoever shows them.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "game/framework/time/DateTime.h"

namespace Taplo {

// The first one in a scene counts; others destroy their objects.
class DateTimeManager : public engine::Component {
public:
    static inline engine::Ref<DateTimeManager> ins;

    bool serverTimeComplete = false;  // whoever gets the server's time sets these
    DateTime accurateCurTime;
    DateTime lastLoginTime;
    TimeSpan clientTimeDeviation{};  // what the device's clock is behind
    std::function<void()> timeInitAction;

    void Created() override;

    DateTime Now() const { return DateTime::Now() + clientTimeDeviation; }
    engine::Task<> WaitTimeJudge();  // until the server's time is there; notes the login and calls timeInitAction

    static DateTime ConvertTimeStampToDateTime(std::int64_t seconds);
    static std::int64_t ConvertDateTimeToLong(DateTime time);
    static DateTime ConvertString2DateTime(std::string_view text) { return DateTime::Parse(text); }
    static std::string ConvertDataTime2DayString(DateTime time);  // "2024-03-05"
    static bool IsDateTimeOut(DateTime time) { return DateTime::Now() > time; }
};

}  // namespace Taplo
