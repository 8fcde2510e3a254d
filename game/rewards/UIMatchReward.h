// What the present on the game page holds. The present has drawn it; else the page does.
#pragma once

#include "game/rewards/RewardPage.h"

namespace Taplo {

class UIMatchReward : public RewardPage {
public:
    static constexpr const char* Path = "Awards/UIMatchReward";

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs&) override;
    void OnBtnClaim() override;
};

}  // namespace Taplo
