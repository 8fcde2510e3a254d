// One field of a Surprise Card: what it holds, exactly as it is paid.
#pragma once

#include "engine/scene/SceneObject.h"
#include "game/minigames/card/ScratchCard.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class RewardItem : public engine::Component {
public:
    void SetReward(const ScratchCell& reward);

    // Given by the template.
    engine::Ref<engine::Image> icon;
    engine::Ref<engine::Label> count;
};

}  // namespace Taplo
