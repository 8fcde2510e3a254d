// Lowers pictures on screens that are more than twice as high as wide, where they would stand too far from the rest.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace Taplo {

class SetScreen : public engine::Component {
public:
    std::vector<std::string> UpImage;  // their paths, seen from this object
    float ySize = 130;                 // how far, in their parents' units

    void Enabled() override;

private:
    bool _isLowered = false;
};

}  // namespace Taplo
