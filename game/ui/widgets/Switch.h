// A button that turns something on and off. Its file gives it two marks and shows one of them:
//
//     sound_btn : UISettings/SettingRow
//       + Switch                  on=on_img off=off_img
//       on_img : Kit/SwitchOn
//       off_img : Kit/SwitchOff   hidden
#pragma once

#include "game/ui/widgets/Button.h"

namespace Taplo {

class Switch : public Button {
public:
    engine::Ref<engine::SceneObject> on, off;

    void Show(bool isOn);  // lets the knob slide, unless it is the first time
    bool IsOn() const { return on->IsActiveSelf(); }

private:
    bool _wasShown = false;
};

}  // namespace Taplo
