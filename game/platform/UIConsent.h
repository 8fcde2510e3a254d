// Asks the player, once and before anything begins, whether the game may learn from how he plays. Both answers are alike.
#pragma once

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;

class UIConsent : public PageBase {
public:
    static Task<> AskOnce();  // completes with his answer, and at once when he has given it before

protected:
    void OnCreate() override;
    void OnStart() override { Appear(); }
    void OnBackKey() override {}

private:
    void OnYesBtn() { Answer(true); }
    void OnNoBtn() { Answer(false); }
    void Answer(bool isAllowed);
    void OnPolicyBtn();

    Ref<Button> _yesBtn, _noBtn, _policyBtn;
};

}  // namespace Taplo
