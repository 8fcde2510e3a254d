// The analytics service as the game sees it: events, and what is known of the user. Features report through SdkManager.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "game/framework/core/Singleton.h"
#include "game/framework/time/DateTime.h"

namespace Taplo {

using AnalyticsValue = std::variant<std::monostate, std::string, std::int64_t, double, DateTime>;  // the first stands for none
using AnalyticsProps = std::map<std::string, AnalyticsValue>;

class TaAnalytics : public Singleton<TaAnalytics> {
public:
    virtual void SendEvent(std::string_view event, const AnalyticsProps& properties) = 0;
    virtual void StartEventTimer(std::string_view event) = 0;  // the next event of that name tells how long it took

    virtual void SetUserProps(const AnalyticsProps& properties) = 0;
    virtual void SetUserPropsOnce(const AnalyticsProps& properties) = 0;  // those that have no value yet
    virtual void AddUserProps(const AnalyticsProps& amounts) = 0;         // to the numbers that are there
};

}  // namespace Taplo
