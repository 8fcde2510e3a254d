// Opens when the player has gone to pay in the browser: the order is placed, and what it brings comes once it is paid.
#pragma once

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;

class UIPurchaseReward : public PageBase {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    void OnBtnClose() { Go("btnClose"); }
    void OnBtnCollect() { Go("btnCollect"); }
    void Go(const char* button);

    Ref<engine::SceneObject> _hourglass;
    Ref<Button> _closeBtn, _getBtn;
};

}  // namespace Taplo
