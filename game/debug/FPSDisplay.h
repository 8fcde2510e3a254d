// Shows on its label how long a frame takes, smoothed: 16.7 ms (60 fps).
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class FPSDisplay : public engine::Component {
public:
    void Update() override;

private:
    float _smoothedDelta = 0;  // seconds
};

}  // namespace Taplo
