// Darkens the game behind pop-ups: one veil for all of them, so that it neither doubles nor blinks when one takes
// another's place. It stands in the scene; pages need no ground of their own.
#pragma once

#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace Taplo {

class Dimmer : public engine::Component {
public:
    void Update() override;

private:
    bool _isDark = false;
    engine::Tween _fade;
};

}  // namespace Taplo
