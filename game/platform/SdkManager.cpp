#include "game/platform/SdkManager.h"

#include "game/framework/core/LoadHooks.h"
#include "game/platform/AnalyticsLog.h"
#include "game/platform/OnceEventLogger.h"

namespace Taplo {

namespace {

const LoadHook hook(LoadMoment::BeforeFirstScene, &SdkManager::InitSdk);

}  // namespace

void SdkManager::InitSdk() { TaAnalytics::CreateInstance<AnalyticsLog>(); }

void SdkManager::TaEventLog(std::string_view event, const AnalyticsProps& properties) {
    if (auto* analytics = TaAnalytics::Instance()) analytics->SendEvent(event, properties);
}

void SdkManager::TaTimeEvent(std::string_view event) {
    if (auto* analytics = TaAnalytics::Instance()) analytics->StartEventTimer(event);
}

void SdkManager::TaSetUserProperties(const std::string& key, AnalyticsValue value) {
    TaSetUserProperties({{key, std::move(value)}});
}

void SdkManager::TaSetUserProperties(const AnalyticsProps& properties) {
    if (auto* analytics = TaAnalytics::Instance()) analytics->SetUserProps(properties);
}

void SdkManager::TaSetUserPropertiesOnce(const AnalyticsProps& properties) {
    if (auto* analytics = TaAnalytics::Instance()) analytics->SetUserPropsOnce(properties);
}

void SdkManager::TaSetUserPropertiesAdd(const AnalyticsProps& amounts) {
    if (auto* analytics = TaAnalytics::Instance()) analytics->AddUserProps(amounts);
}

void SdkManager::OnceLogDiamond(std::int32_t diamonds) { OnceEventLogger::LogDiamondTier(diamonds); }

void SdkManager::OnceGuardTool(std::int32_t step) { OnceEventLogger::LogGuardTier(step); }

}  // namespace Taplo
