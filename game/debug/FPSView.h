// Shows on its label how many frames the last second had, yellow when there were few and red when the game jerks.
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class FPSView : public engine::Component {
public:
    void Update() override;

private:
    float _duration = 0;  // seconds that are being counted
    int _frameCount = 0;
};

}  // namespace Taplo
