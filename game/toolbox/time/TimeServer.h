// Asks time servers on the network what time it is. The game's own calendar runs on the device's clock.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"
#include "game/framework/singletons/MonoSingleton.h"
#include "game/framework/time/DateTime.h"

namespace Taplo {

class TimeServer : public MonoSingleton<TimeServer> {
public:
    enum class TimeUnit {
        Second,    // after epochBase
        Tick,      // of 100 nanoseconds, after epochBase
        FileTime,  // ticks after the start of 1601, UTC
    };
    // A server that answers with a JSON object, one field of which is the time as a whole number.
    struct TimeServerEntry {
        std::string url;
        std::string field;
        TimeUnit timeType = TimeUnit::Second;
    };

    std::vector<TimeServerEntry> servers;  // asked in turn until one answers
    DateTime epochBase = DateTime::UnixEpoch();

    DateTime CurrentDateTime() const { return DateTime::Now(); }
    bool IsServerTime() const { return _hasServerTime; }     // one has answered
    DateTime ServerNow() const { return _serverNow; }        // runs on from the last answer
    double OffsetSeconds() const { return _offsetSeconds; }  // from the game's running time to the server's seconds
    bool LastRequestOk() const { return _lastRequestOk; }

    // Asks again every five minutes, for as long as the component lives and has servers.
    engine::Task<> CRRequestServerTime();

    void Update() override;

private:
    std::optional<DateTime> ReadTime(const TimeServerEntry& entry, std::string_view answer) const;

    std::size_t _serverIndex = 0;  // whom to ask next
    bool _lastRequestOk = false;
    bool _hasServerTime = false;
    double _offsetSeconds = 0;
    DateTime _serverNow;
};

}  // namespace Taplo
