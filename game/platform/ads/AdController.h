// Shows adverts and learns how they end. Pages ask WatchAdvert, which also keeps their buttons still.
#pragma once

#include "engine/loop/Task.h"
#include "game/framework/singletons/MonoSingleton.h"
#include "game/platform/ads/AdMediation.h"

namespace Taplo {

enum class AdResult {
    Waiting,
    Sucess,
    Failed,  // there was none, or it broke off
    Closed,  // by the player, before its end
};

class AdController : public MonoSingleton<AdController> {
public:
    void Created() override;

    // True once the reward is earned, which is before the advert closes. `fromType` says what for: "dailyAward", "flyBox".
    engine::Task<bool> ShowRewardVideoAd(std::string fromType, AdPrize prize = {});
    // The same, for those who want to know why there is no reward. Never fails.
    engine::Task<AdResult> WatchRewardVideoAd(std::string fromType, AdPrize prize = {});

private:
    void OnEvent(const AdEvent& event);

    static constexpr float kPatience = 5;  // seconds without an outcome, once the player is back in the game

    int _request = 0;  // the one whose outcome counts
    AdResult _adRewardResult = AdResult::Failed;
};

}  // namespace Taplo
