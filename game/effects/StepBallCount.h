// Says how many capsules are left.
#pragma once

#include "game/ui/node/Node.h"

namespace engine {
class Label;
}

namespace Taplo {

class StepBallCount : public Node {
public:
    engine::Ref<engine::Label> txtNum;  // given by the template

    void UpdateBallCount(int count);
    void AnimToCount(int targetCount);  // while one is on its way out: the text hides, and has the new count when it is back
};

}  // namespace Taplo
