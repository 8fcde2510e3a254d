// A picture in the world, outside the interface: board tiles, flying icons, scenery.
#pragma once

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

namespace engine {

class SpriteRenderer : public Graphic {
public:
    SpritePtr sprite;
    int sortingOrder = 0;  // within its canvas, or the world's layers when there is none above
    Vec2 size;             // drawn size; zero stands for the sprite's own
    bool isFlippedX = false, isFlippedY = false;

    void SetSprite(SpritePtr picture) { sprite = std::move(picture); }
    Vec2 DrawnSize() const;

    void Paint(Painter& painter, const Color& tint) override;
    bool IsHit(Vec2 world) const override;
    Box WorldBounds() const override;
};

}  // namespace engine
