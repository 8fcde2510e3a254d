// Turns its object about its upright axis, as a coin spins on its edge.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace Taplo {

class Rotate : public engine::Component {
public:
    void Started() override;
    void Update() override;

private:
    engine::Vec3 _euler;  // degrees
};

}  // namespace Taplo
