#include "game/platform/SdkManager.h"

#include "engine/scene/SceneObject.h"
#include "game/framework/core/LoadHooks.h"
#include "game/platform/AnalyticsLog.h"
#include "game/platform/OnceEventLogger.h"
#include "game/platform/ads/AdController.h"
#include "game/platform/ads/HouseAds.h"

namespace Taplo {

namespace {

// Keeps the services for as long as there is a scene.
struct Services : engine::Component {
    void Created() override {
        SdkManager::InitSdk();
        SdkManager::InitAdMediation().Forget();
    }
    void Destroyed() override {
        AdMediation::DestroyInstance();
        TaAnalytics::DestroyInstance();
    }
};

const LoadHook hook(LoadMoment::AfterFirstScene, [] {
    engine::SceneObject& host = engine::SceneObject::Create("SdkManager");
    host.SurviveSceneLoads();
    host.Add<Services>();
});

}  // namespace

void SdkManager::InitSdk() { TaAnalytics::CreateInstance<AnalyticsLog>(); }

engine::Task<> SdkManager::InitAdMediation() {
    AdMediation& service = AdMediation::CreateInstance<HouseAds>();
    co_await service.Start();
    AdController& adverts = AdController::Instance();
    adverts.Init();
    adverts.LoadRewardedAd();
    adverts.LoadInterstitial();
    adverts.LoadBanner();
}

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
