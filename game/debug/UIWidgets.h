// A page with every element of the kit: what a page can be made of, and a place to try changes of the kit.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class InputField;
class Label;
class Slider;
}  // namespace engine

namespace Taplo {

class Button;
class Switch;

class UIWidgets : public PageBase {
protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;  // the player's name
    void OnStart() override { Appear(); }
    void OnTapBeside() override { Leave(); }

private:
    void FillList();
    void ShowProgress(float part);
    void OnSwitchBtn();
    void OnToastBtn();
    Task<> OnWaitBtn();
    Task<> OnAdBtn();
    void OnGearBtn();

    Ref<engine::Image> _progressImg, _clockImg;
    Ref<engine::Label> _progressTxt;
    Ref<engine::Slider> _slider;
    Ref<engine::InputField> _nameInput;
    Ref<engine::SceneObject> _row;
    Ref<Switch> _switchBtn;
    Ref<Button> _toastBtn, _waitBtn, _adBtn, _gearBtn, _closeBtn;
};

}  // namespace Taplo
