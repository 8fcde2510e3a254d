// A picture on paper that a brush rubs off. Around each hole a torn edge of the paper stands out, and casts a shade on what lies
// below.
//
//     + WipeImage   sprite=Cards/cover paper=Cards/paper brush=Cards/brush brushSize=155 edge=8 shade=#5b3a1e66
//
// Only new marks cost anything: they are erased from textures that keep what is left.
#pragma once

#include <array>
#include <memory>

#include "engine/core/Task.h"
#include "engine/draw/BrushMarks.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

namespace engine {

class WipeImage : public Graphic {
public:
    SpritePtr sprite, paper, brush;
    float brushSize = 150;
    float edge = 8;              // how far the paper stands out
    Color shade{0, 0, 0, 0.4f};  // of the paper
    Vec2 shadeOffset{0, -9};

    void Wipe(Vec2 from, Vec2 to);  // in the world
    void Renew();                   // whole again
    float WipedShare() const { return _marks.Share(); }

    void Enabled() override;
    void LateUpdate() override;  // before the frame is drawn: to change the target in the middle of it costs phones much
    void Paint(Painter& painter, const Color& tint) override;
    Box WorldBounds() const override;

private:
    struct Layer {
        std::unique_ptr<Texture> texture;
        Task<std::shared_ptr<void>> room;  // that a worker makes for it
        Box area;
        std::size_t wiped = 0;  // marks that are erased already
        bool isDrawn = false;
    };
    struct LayerLook {
        const Sprite* picture;
        float brushSize, fineness;
        int part, parts;  // from below
    };
    bool CanBePainted() const { return sprite && paper && brush; }
    static bool CanMake(Layer& layer, int width, int height);  // the texture, without holding up the frame
    void WipeOff(Painter& painter, bool canWait);              // what is new
    bool WipeOff(Painter& painter, bool canWait, Layer& layer, const LayerLook& look);

    BrushMarks _marks;
    // The paper, and the picture's lower and upper half: to make a large texture holds up a frame. They are made while nobody has
    // rubbed yet, as the picture shows without them until then.
    std::array<Layer, 3> _layers;
    bool _isSeen = false;
    int _lostTargets = 0;
};

}  // namespace engine
