// A window onto content that is larger than itself: follows the finger, swings on, and springs back at its ends.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

// What shows is the rectangle of the content's parent: the view's own object, or one with a mask below it.
// Content that is smaller than that lies in it by its pivot.
class ScrollView : public Component {
public:
    Ref<SceneObject> content;
    bool isHorizontal = false, isVertical = true;
    float elasticity = 0.1f;      // seconds to spring back
    float deceleration = 0.135f;  // part of the speed that is left after a second

    Vec2 Position() const;                    // 0 at the left or top end, 1 at the right or bottom end
    void SetPosition(Vec2 position);          // at once
    void ScrollTo(const SceneObject& child);  // until it is wholly in view
    bool Stop();                              // true when one could see it move

    void LateUpdate() override;
    unsigned Taking() const override { return TakesDrag; }
    void DragBegin(const PointerEvent& event) override;
    void Drag(const PointerEvent& event) override;
    void DragEnd(const PointerEvent& event) override;

private:
    struct Places {
        Box view, content;  // in the space of the content's parent
    };
    Places Measure() const;
    Vec2 Overshoot() const;  // how far the content has to come back
    void MoveContent(Vec2 by);

    Vec2 _speed;
    Vec2 _grabbed;      // where the finger took the content, in the space of the content's parent
    Vec2 _contentThen;  // where the content's corner was at that moment
    Vec2 _lastCorner;
    bool _isDragged = false;
};

}  // namespace engine
