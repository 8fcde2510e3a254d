// Reports events that need no more than a name, or a few texts beside it.
#pragma once

#include <fmt/format.h>

#include "game/platform/SdkManager.h"

namespace Taplo {

struct EventReport {
    static void Report(std::string_view event, const std::map<std::string, std::string>& texts) {
        SdkManager::TaEventLog(event, AnalyticsProps(texts.begin(), texts.end()));
    }
    static void ReportSimple(std::string_view event) { SdkManager::TaEventLog(event); }
    static void ReportTier(std::int32_t tier) { ReportSimple(fmt::format("tier_{}", tier)); }
    static void ReportLoadingStart() { ReportSimple(AnalyticsEvents::LoadingStart); }
};

}  // namespace Taplo
