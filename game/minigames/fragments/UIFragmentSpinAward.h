// Hands out what the last free spin has won, or one after an advert: another advert buys one more.
#pragma once

#include "game/minigames/fragments/UIFragmentAward.h"

namespace Taplo {

class UIFragmentSpinAward : public UIFragmentAward {
public:
    static constexpr const char* Path = "Awards/UIFragmentSpinAward";

protected:
    void OnCreate() override;

private:
    Task<> OnBtnAd();

    Ref<Button> _adBtn;
};

}  // namespace Taplo
