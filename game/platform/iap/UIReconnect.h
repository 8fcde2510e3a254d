// Tells a buyer that the server cannot be reached, and tries again if he likes. Playing goes on without it.
#pragma once

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;

class UIReconnect : public PageBase {
public:
    static constexpr const char* Path = "Purchase/UIReconnect";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    void OnStayClick() { Reconnect().Forget(); }
    Task<> Reconnect();

    Ref<engine::SceneObject> _plug;
    Ref<Button> _stayBtn, _leaveBtn, _closeBtn;
};

}  // namespace Taplo
