// One prize, handed over: the plain form, for most features.
#pragma once

#include "game/rewards/RewardPage.h"

namespace Taplo {

class UICommonReward : public RewardPage {
public:
    static constexpr const char* Path = "Awards/UICommonReward";

protected:
    void OnCreate() override;
};

}  // namespace Taplo
