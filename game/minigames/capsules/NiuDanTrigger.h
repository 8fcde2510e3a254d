// The outlet of the machine. The capsule that falls into it comes to rest there, for all to see.
#pragma once

#include "engine/loop/Task.h"
#include "engine/scene/Component.h"

namespace engine {
class RigidBody;
}

namespace Taplo {

class NiuDanTrigger : public engine::Component {
public:
    engine::Task<> Fallen() const { return _fallen.GetTask(); }

    void Created() override;

private:
    void Enter(engine::RigidBody& body);

    engine::Completion<> _fallen;
};

}  // namespace Taplo
