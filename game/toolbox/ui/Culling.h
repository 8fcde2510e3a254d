// Lets the camera beside it draw everything, wherever it lies.
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class Culling : public engine::Component {
public:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace Taplo
