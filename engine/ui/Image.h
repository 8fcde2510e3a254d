// A picture in the interface: plain, nine-patch, filled, or plain colour without a sprite.
#pragma once

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

namespace engine {

// A filled picture with a border is a bar: it grows with both ends as they are drawn. Others are cut where the filling ends.
// A mirrored one keeps its own width and goes on to both sides in its mirror image, as a landscape may.
enum class ImageKind { Simple, Sliced, Tiled, Filled, Mirrored };
// Where the picture grows to. Round ones start at the top.
enum class FillMethod { Right, Left, Up, Down, Clockwise, Anticlockwise };

// Fills the rectangle of its object.
class Image : public Graphic {
public:
    SpritePtr sprite;
    ImageKind kind = ImageKind::Simple;  // Sliced by itself where the sprite has a border
    FillMethod fillMethod = FillMethod::Right;
    float fillAmount = 1;
    bool keepsAspect = false;

    void SetSprite(SpritePtr picture) { sprite = std::move(picture); }
    void SetNativeSize();

    void Paint(Painter& painter, const Color& tint) override;
    Box WorldBounds() const override;

private:
    Box Area(const Sprite* shown) const;
};

// Draws nothing but takes touches in its rectangle.
class TouchArea : public Graphic {
public:
    void Paint(Painter&, const Color&) override {}
};

}  // namespace engine
