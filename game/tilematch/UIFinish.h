// The level is won: shows what it brought and leads on to the next one.
#pragma once

#include "game/rewards/RewardPage.h"

namespace engine {
class SkeletonView;
}

namespace Taplo {

class UIFinish : public RewardPage {
public:
    static constexpr const char* Path = "TileMatchGame/UIFinish";

protected:
    void OnCreate() override;
    void OnStart() override;
    void GoOn() override;

private:
    Ref<engine::SkeletonView> _starsSpine;
};

}  // namespace Taplo
