// Lets the game lie out of focus behind a pop-up, as far as it is darkened: the blur beside it follows the dimmer.
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class Dimmer;

class OutOfFocus : public engine::Component {
public:
    engine::Ref<Dimmer> dimmer;  // given by the template

    void LateUpdate() override;
};

}  // namespace Taplo
