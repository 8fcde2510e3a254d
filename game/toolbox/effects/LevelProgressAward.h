// A badge: a level, and what it brings.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/ui/node/Node.h"

namespace engine {
class Label;
}

namespace Taplo {

class LevelProgressAward : public Node {
public:
    // Given by the template.
    engine::Ref<engine::Label> _txtLv;
    engine::Ref<engine::Image> _imgIcon;

    void InitData(int level, engine::SpritePtr icon);
};

}  // namespace Taplo
