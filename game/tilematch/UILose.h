// The tray is full: says so, and lets the player take the newest tiles back, for nothing, or try the level again. The board
// begins that by itself when the page has closed without a second chance.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class Button;

class UILose : public PageBase {
public:
    static constexpr const char* Path = "TileMatchGame/UILose";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    void ShowTray();
    void OnBtnRevive();

    Ref<engine::Label> _lvTxt;
    Ref<engine::SkeletonView> _tilesSpine;
    Ref<Button> _reviveBtn, _restartBtn, _closeBtn;
};

}  // namespace Taplo
