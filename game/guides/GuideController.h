// Points at one thing after the other, with a window of either shape.
#pragma once

#include "engine/scene/SceneObject.h"

namespace Taplo {

class CircleGuide;
class RectGuide;

enum class GuideShape { Rect, Circle };

class GuideController : public engine::Component {
public:
    // Given by the template, if they shall follow the target: what lies over the whole of it, and what says something about it.
    engine::Ref<engine::SceneObject> button, words;

    // At once, or closing in on it from `scale` times its size.
    void Guide(engine::SceneObject& target, GuideShape shape, float scale = 1, float duration = 0);
    bool HasTarget() const;  // there is something to be seen

    void Created() override;
    void LateUpdate() override;  // the target may move, and the screen change its shape

private:
    engine::Ref<CircleGuide> _circle;
    engine::Ref<RectGuide> _rect;
    engine::Ref<engine::SceneObject> _target;
};

}  // namespace Taplo
