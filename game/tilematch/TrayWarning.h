// One more tile that finds no likes, and the tray is full: its last place glows, with one soft sound, until it is safe again.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class SpriteRenderer;
}

namespace Taplo {

class TrayWarning : public engine::Component {
public:
    void Show(bool isTight) { _isTight = isTight; }
    void ShowAtOnce();  // it glowed when the player left
    void Update() override;

    engine::Ref<engine::SpriteRenderer> _light;  // given by the template

private:
    bool _isTight = false, _isOn = false;
    float _tightFor = 0;  // seconds
    float _level = 0;     // of the light
};

}  // namespace Taplo
