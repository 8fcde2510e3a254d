// Shows the average frame rate in the label beside it.
#pragma once

#include "game/ui/node/Node.h"

namespace Taplo {

class ComponentFrames : public Node {
public:
    void OnSetup() override;
    void Update() override;

private:
    engine::Ref<engine::Label> text;
    float count = 0;
    float time = 0;
    const float sampleFrames = 30;
};

}  // namespace Taplo
