// Today's free fragments; once the player has them, tomorrow's.
#pragma once

#include "game/minigames/fragments/FragmentPage.h"

namespace Taplo {

class Button;

class UIFragmentDailyAward : public FragmentPage {
public:
    static constexpr const char* Path = "Awards/UIFragmentDailyAward";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    void UpdateView();
    void RefreshView();
    Task<> GetAward();

    Ref<engine::SceneObject> _collectionImg;  // comes for those that fly into the collection
    Ref<Button> _claimBtn, _tomorrowBtn, _closeBtn;
    bool _isClaiming = false;
};

}  // namespace Taplo
