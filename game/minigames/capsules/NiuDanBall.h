// A stream of air in the machine: while that runs, it drives the capsules in its area on.
//
//     + Collider      shape=box trigger
//     + NiuDanBall    vector=0,6
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class RigidBody;
}

namespace Taplo {

class NiuDanBall : public engine::Component {
public:
    float force = 100;    // of each step
    engine::Vec2 vector;  // where to

    void Created() override;

private:
    void Kick(engine::RigidBody& body);
};

}  // namespace Taplo
