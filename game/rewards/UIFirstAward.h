// The welcome gift, on the first board. The tutorial begins when it has been taken.
#pragma once

#include "game/rewards/RewardPage.h"

namespace engine {
class SkeletonView;
}

namespace Taplo {

class UIFirstAward : public RewardPage {
public:
    static constexpr const char* Path = "GameAwards/UIFirstAward";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnBtnClaim() override;
    void OnClosed() override;

private:
    Ref<engine::SkeletonView> _boxSpine;
    Ref<engine::Label> _claimTxt, _amountTxt;  // on the button, and where it stays when that leaves
};

}  // namespace Taplo
