// Stands in for the analytics service where there is none: the events go into a readable file beside the saves, one a line,
// and what is known of the user into another. Nothing leaves the device.
#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>

#include "engine/core/Ref.h"
#include "game/framework/util/TextMap.h"
#include "game/platform/TaAnalytics.h"

namespace Taplo {

class AnalyticsLog : public TaAnalytics, public engine::Tracked {
public:
    static constexpr const char *kEventFile = "analytics.log", *kUserFile = "analytics-user.json";
    static constexpr std::size_t kLargestFile = 256 * 1024;

    AnalyticsLog();
    ~AnalyticsLog() override;

    void OnInit() override;  // reports the start of the game, and its first one

    void SendEvent(std::string_view event, const AnalyticsProps& properties) override;
    void StartEventTimer(std::string_view event) override;
    void SetUserProps(const AnalyticsProps& properties) override;
    void SetUserPropsOnce(const AnalyticsProps& properties) override;
    void AddUserProps(const AnalyticsProps& amounts) override;

private:
    void OnQuit() { SendEvent("app_end", {}); }
    void WriteLine(const std::string& line);
    void SaveUser();

    std::unique_ptr<nlohmann::json> _user;  // what is known of him
    bool _isFailureTold = false;
    TextMap<double> _timers;  // when each was started
};

}  // namespace Taplo
