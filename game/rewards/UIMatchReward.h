// What the present on the game page holds, with three alike behind it. The present has drawn it; else the page does.
#pragma once

#include "game/rewards/RewardPage.h"

namespace Taplo {

class UIMatchReward : public RewardPage {
public:
    static constexpr const char* Path = "Awards/UIMatchReward";

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs&) override;
    void OnStart() override;
    void OnBtnClaim() override;

private:
    Task<> PlayTriple();  // the sounds of the tiles as they fan out
};

}  // namespace Taplo
