// A glowing star: pops up, grows, flies to another place, and tells when it is there.
#pragma once

#include <functional>

#include "game/ui/node/Node.h"

namespace engine {
class Particles;
}

namespace Taplo {

class EffFlyStarEntity : public Node {
public:
    void Show(engine::Vec3 from, engine::Vec3 to, const std::function<void()>& callBack = {});

    void OnSetup() override;

private:
    engine::Ref<engine::Particles> _trail;
};

}  // namespace Taplo
