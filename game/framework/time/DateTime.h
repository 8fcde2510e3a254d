// A calendar date with its time of day: on the device's local clock or in UTC.
#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <ratio>
#include <string_view>

namespace Taplo {

using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;  // ticks of 100 nanoseconds

class DateTime {
public:
    enum class Kind { Unspecified, Utc, Local };  // an unspecified one is taken for local where that matters

    DateTime() = default;  // 0001-01-01 00:00
    // Ticks count from 0001-01-01. Throws std::out_of_range outside the years 1 to 9999.
    explicit DateTime(TimeSpan ticks, Kind kind = Kind::Unspecified);
    DateTime(int year, int month, int day, TimeSpan timeOfDay = {}, Kind kind = Kind::Unspecified);

    static DateTime UnixEpoch() { return DateTime(1970, 1, 1, {}, Kind::Utc); }
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocalTime(); }
    static DateTime Today() { return Now().Date(); }
    // "2024-03-05", "2024-03-05 15:00", "2024-03-05T15:00:30", with - or /. Throws std::invalid_argument for anything else.
    static DateTime Parse(std::string_view text);

    TimeSpan Ticks() const { return _ticks; }
    int Year() const { return int(Calendar().year()); }
    int Month() const { return int(unsigned(Calendar().month())); }
    int Day() const { return int(unsigned(Calendar().day())); }
    TimeSpan TimeOfDay() const { return _ticks % std::chrono::days(1); }
    DateTime Date() const { return DateTime(_ticks - TimeOfDay(), _kind); }  // its midnight

    // By the device's rules for that date. A local time that the clocks skip is moved on as they are.
    DateTime ToUniversalTime() const;
    DateTime ToLocalTime() const;

    DateTime operator+(TimeSpan span) const { return DateTime(_ticks + span, _kind); }
    DateTime operator-(TimeSpan span) const { return DateTime(_ticks - span, _kind); }
    TimeSpan operator-(const DateTime& other) const { return _ticks - other._ticks; }
    auto operator<=>(const DateTime& other) const { return _ticks <=> other._ticks; }
    bool operator==(const DateTime& other) const { return _ticks == other._ticks; }

private:
    std::chrono::year_month_day Calendar() const;

    TimeSpan _ticks{};
    Kind _kind = Kind::Unspecified;
    signed char _isSummerTime = -1;  // known of times that came from UTC: one hour of the year comes twice
};

}  // namespace Taplo
