// The window in the dark veil of a guide: it lies over whatever the guide speaks of, and follows it.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace Taplo {

class GuideMask : public engine::Component {
public:
    // Slides there; the first time it closes in from all around.
    void SetGuide(engine::SceneObject& target);
    bool HasArrived() const { return _way == 1; }
    void SetDark(bool on);  // without it the player sees everything

    engine::Ref<engine::SceneObject> button;  // given by the template: lies over the whole target, there may be none

    void LateUpdate() override;

private:
    engine::Box Wanted() const;  // as its parent sees it
    void Lie();

    engine::Ref<engine::SceneObject> _target;
    engine::Box _start;
    float _way = 0;  // the share that lies behind it
    engine::Tween _slide;
};

}  // namespace Taplo
