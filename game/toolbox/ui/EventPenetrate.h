// On a dimmer that covers the screen: leaves one control reachable. Touches inside the target's rectangle pass through.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace Taplo {

class EventPenetrate : public engine::Component {
public:
    engine::Ref<engine::Image> target;  // without one the dimmer catches everything

    void SetImg(engine::Ref<engine::Image> image) { target = image; }
    bool IsRaycastLocationValid(engine::Vec2 world) const;  // whether the dimmer catches a touch there

    bool IsTouchable(const engine::PointerEvent& event) const override;
};

}  // namespace Taplo
