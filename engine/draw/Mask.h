// Cuts off what lies below it in the tree: to its own rectangle, or to the shape of a picture (soft edges included).
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace engine {

class Mask : public Component {
public:
    SpritePtr shape;
    void SetShape(SpritePtr picture) { shape = std::move(picture); }
};

}  // namespace engine
