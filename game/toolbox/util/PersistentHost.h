// Makes the object that carries it survive scene loads, and goes.
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class PersistentHost : public engine::Component {
public:
    void Created() override;
};

}  // namespace Taplo
