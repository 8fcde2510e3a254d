// A locked suitcase: an advert opens it, and what is in it is the player's.
#pragma once

#include "game/rewards/RewardPage.h"

namespace engine {
class SkeletonView;
}

namespace Taplo {

class UIBoxAward : public RewardPage {
public:
    static constexpr const char* Path = "Awards/UIBoxAward";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnBtnClaim() override;
    void OnBackKey() override { IsUnlocked() ? OnBtnClaim() : Leave(); }  // a locked one waits on the game page

private:
    bool IsUnlocked() const { return _amount > 0; }
    void ShowOpen();
    Task<> OnBtnAd();
    void OnBtnClose();

    Ref<engine::SkeletonView> _boxSpine;
    Ref<Button> _nothanksBtn;
};

}  // namespace Taplo
