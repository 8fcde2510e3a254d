// The service that brings adverts, as the game sees it. Only AdController speaks with it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Signal.h"
#include "game/config/RewardType.h"
#include "game/framework/core/Singleton.h"

namespace Taplo {

enum class AdFormat { Rewarded, Interstitial };

// What the player gets for watching. Without an amount it is something else than a sum.
struct AdPrize {
    RewardType type = RewardType::Empty;
    std::int64_t amount = 0;
};

struct AdRequest {
    int number = 0;  // of its own; what the service reports of the advert carries it
    std::string placement;
    AdPrize prize;
};

struct AdEvent {
    enum class Step { Displayed, DisplayFailed, Rewarded, Hidden };
    Step step;
    AdFormat format;
    int request = 0;
};

class AdMediation : public Singleton<AdMediation> {
public:
    virtual bool IsReady(AdFormat format) const = 0;
    virtual void Show(AdFormat format, const AdRequest& request) = 0;
    virtual void Hide(AdFormat format) = 0;  // also one that is only about to show
    virtual bool IsCovering() const = 0;     // an advert keeps the player from the game

    engine::Signal<const AdEvent&> onEvent;
};

}  // namespace Taplo
