// What glitters over the board: a burst where three alike have met, and confetti for a level that is won.
#pragma once

#include <array>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class CanvasGroup;
}

namespace Taplo {

class BoardEffects : public engine::Component {
public:
    void Burst(engine::Vec2 place);  // in the world
    void ThrowConfetti();
    void ClearConfetti();  // what still flies would hide the next board

    void Created() override;

    // Given by the template.
    engine::Ref<engine::SceneObject> _burst;
    engine::Ref<engine::CanvasGroup> _confetti;

private:
    std::array<engine::Ref<engine::SceneObject>, 4> _bursts;  // take turns
    std::size_t _nextBurst = 0;
};

}  // namespace Taplo
