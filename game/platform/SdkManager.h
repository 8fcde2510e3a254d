// The way to the services outside the game. Every feature reports through it:
//
//     SdkManager::TaEventLog(AnalyticsEvents::OpenUi, {{"button_scene", "UIFinish"}});
//
// Texts, numbers and dates only, and nothing that tells who the player is.
//
// No service begins before the player was asked, see UIConsent. Without his yes nothing is reported at all, and adverts are not
// chosen for him.
#pragma once

#include "engine/core/Task.h"
#include "game/framework/events/AnalyticsEvents.h"
#include "game/platform/TaAnalytics.h"

namespace Taplo {

class SdkManager {
public:
    static bool IsAsked();
    static bool HasConsent();
    static void SetConsent(bool isAllowed);  // the first time and whenever he changes his mind; takes effect at once

    static void Start();  // every service that he allows, and ends the others
    static void InitSdk();
    static engine::Task<> InitAdMediation();

    // For testers: adverts count as watched at once, and pages show their way to the debug tools. No player's game has it on.
    static inline bool IsShowLog = false;

    static bool CanContact();
    static void OnContact();  // opens a mail to those who made the game

    static void TaEventLog(std::string_view event, const AnalyticsProps& properties = {});
    static void TaTimeEvent(std::string_view event);  // starts its timer

    static void TaSetUserProperties(const std::string& key, AnalyticsValue value);
    static void TaSetUserProperties(const AnalyticsProps& properties);
    static void TaSetUserPropertiesOnce(const AnalyticsProps& properties);
    static void TaSetUserPropertiesAdd(const AnalyticsProps& amounts);

    // Each tier is reported once in the life of an installation, see OnceEventLogger.
    static void OnceLogDiamond(std::int32_t diamonds);
    static void OnceGuardTool(std::int32_t step);
};

}  // namespace Taplo
