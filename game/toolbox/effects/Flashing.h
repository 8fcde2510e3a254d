// Tilts its element to and fro, in one go each.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace Taplo {

class Flashing : public engine::Component {
public:
    engine::Vec3 rotateAngle{0, 0, 22.5f};  // degrees
    float flashingTime = 1;                 // seconds that it stays so

    void Update() override;

private:
    float _progress = 0;
    bool _isRotated = false;
};

}  // namespace Taplo
