// Hands out what a spin has won, or the first visit. Every way out takes it.
#pragma once

#include "game/minigames/fragments/FragmentPage.h"

namespace Taplo {

class Button;

class UIFragmentAward : public FragmentPage {
public:
    static constexpr const char* Path = "Awards/UIFragmentAward";

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;  // the keepsake, and how many fragments of it
    void OnBackKey() override { GetAward(); }
    void GetAward();

private:
    Ref<Button> _claimBtn, _closeBtn;
    int _fragId = 0;
};

}  // namespace Taplo
