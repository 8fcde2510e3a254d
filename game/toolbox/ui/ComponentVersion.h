// Writes the version into the label beside it.
#pragma once

#include "game/ui/node/Node.h"

namespace Taplo {

class ComponentVersion : public Node {
public:
    void OnSetup() override;

private:
    engine::Ref<engine::Label> text;
};

}  // namespace Taplo
