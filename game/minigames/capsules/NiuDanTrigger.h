// The outlet of the machine, which swallows the capsule that falls into it: the page lets it roll out in front.
#pragma once

#include "engine/core/Task.h"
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
