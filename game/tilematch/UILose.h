// The tray is full: says so, and lets the player take three tiles back or try the level again.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
}

namespace Taplo {

class Button;

class UILose : public PageBase {
public:
    static constexpr const char* Path = "TileMatchGame/UILose";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnBackKey() override { OnBtnRestart(); }

private:
    void OnBtnRevive();
    void OnBtnRestart();

    Ref<engine::Label> _lvTxt;
    Ref<Button> _reviveBtn, _restartBtn, _closeBtn;
};

}  // namespace Taplo
