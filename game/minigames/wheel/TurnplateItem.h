// A sector of the prize wheel: the picture of its prize and the amount.
#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

struct Prize;

class TurnplateItem : public engine::Component {
public:
    void SetReward(const Prize& prize);

    // Given by the template.
    engine::Ref<engine::Image> icon;
    engine::Ref<engine::Label> count;
};

}  // namespace Taplo
