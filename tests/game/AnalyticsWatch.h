// Takes the place of the analytics service and keeps what the game reports, as lines: "openui button_scene=UIFinish".
#pragma once

#include <string>
#include <vector>

#include <fmt/format.h>

#include "game/platform/TaAnalytics.h"

struct AnalyticsWatch : Taplo::TaAnalytics {
    std::vector<std::string> events, userProps;

    void OnInit() override {}
    void SendEvent(std::string_view event, const Taplo::AnalyticsProps& props) override { events.push_back(Line(event, props)); }
    void StartEventTimer(std::string_view) override {}
    void SetUserProps(const Taplo::AnalyticsProps& props) override { userProps.push_back(Line("set", props)); }
    void SetUserPropsOnce(const Taplo::AnalyticsProps& props) override { userProps.push_back(Line("once", props)); }
    void AddUserProps(const Taplo::AnalyticsProps& props) override { userProps.push_back(Line("add", props)); }

private:
    static std::string Line(std::string_view name, const Taplo::AnalyticsProps& props) {
        std::string line(name);
        for (const auto& [key, value] : props) {
            line += " " + key + "=";
            if (const auto* text = std::get_if<std::string>(&value)) line += *text;
            if (const auto* whole = std::get_if<std::int64_t>(&value)) line += std::to_string(*whole);
            if (const auto* number = std::get_if<double>(&value)) line += fmt::format("{}", *number);
        }
        return line;
    }
};
