// Lets the picture of the camera beside it tremble, each time that it is switched on. It switches itself off.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Camera;
}

namespace Taplo {

class ShakeCamera : public engine::Component {
public:
    float shakeLevel = 2;  // how strongly; 2 is as far to one side as to the other
    float setShakeTime = 0.5f;
    float shakeFps = 45;  // how often the picture jumps in a second

    void Enabled() override;
    void Update() override;
    void Disabled() override;

private:
    float _timeLeft = 0, _frameTimer = 0;
    engine::Ref<engine::Camera> _camera;
};

}  // namespace Taplo
