// A small prize, which an advert doubles.
#pragma once

#include "game/rewards/RewardPage.h"

namespace Taplo {

class UIDoubleAward : public RewardPage {
public:
    static constexpr const char* Path = "Awards/UIDoubleAward";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnBtnClaim() override;

private:
    Task<> OnBtnAd();
    void ShowTwin();

    Ref<engine::Image> _iconImg, _twinImg;  // the prize, and the empty place of a second one
};

}  // namespace Taplo
