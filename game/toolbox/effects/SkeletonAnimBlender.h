// Lets the animations of the skeleton beside it go over into each other instead of cutting.
//
//     + SkeletonView          skeleton=Common/Suitcase animation=daiji loop
//     + SkeletonAnimBlender   SwitchoverTime=0.2 animNameConfig=daiji,jihuo,kai
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Skeleton;
}

namespace Taplo {

class SkeletonAnimBlender : public engine::Component {
public:
    float SwitchoverTime = 0;                 // seconds
    std::vector<std::string> animNameConfig;  // each goes over into each other one

    // The mixes belong to the skeleton: they hold for everybody who shows it.
    void Started() override;

private:
    void SetupMixes(const engine::Skeleton& skeleton) const;
};

}  // namespace Taplo
