// A small copy of a picture, which grows softer with every round. Large soft pictures cost little this way.
#pragma once

#include <memory>

#include "engine/core/Math.h"
#include "engine/draw/Texture.h"

namespace engine {
class Painter;
}

namespace Taplo::Post {

class SoftPicture {
public:
    static constexpr int kSmaller = 4;  // than the picture, in each direction

    // Only what is brighter than the threshold, and that much darker.
    void Take(engine::Painter& painter, const engine::Texture& picture, float threshold = 0);
    // Spreads every point over so many of the small picture's pixels, first across and then upwards.
    void Soften(engine::Painter& painter, engine::Vec2 spread);

    const engine::Texture& Picture() const { return *_picture; }

private:
    void SoftenAlong(engine::Painter& painter, engine::Vec2 step);

    std::unique_ptr<engine::Texture> _picture, _before;
};

}  // namespace Taplo::Post
