// Base of the two shapes of guides. The window in the dark lies over whatever the guide speaks of, and follows it; through it a
// finger reaches that thing, and nothing else.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace Taplo {

class GuideBase : public engine::Component {
public:
    // Closes in on the target from `scale` times its size. From another target the window slides there.
    void Guide(engine::SceneObject& target, float scale = 1, float duration = 0);

    void LateUpdate() override;
    bool IsTouchable(const engine::PointerEvent& event) const override;

    // Where a thing lies in the world, without the shadow that its picture may throw.
    static engine::Box PlaceOf(const engine::SceneObject& target);

protected:
    virtual engine::Vec2 WindowSize(engine::Vec2 target) const = 0;
    virtual float CornerOf(engine::Vec2 window) const = 0;

private:
    engine::Box Wanted() const;  // as its parent sees it
    void Lie();

    engine::Ref<engine::SceneObject> _target;
    engine::Box _start;
    float _way = 1;  // the share that lies behind it
    engine::Tween _slide;
};

}  // namespace Taplo
