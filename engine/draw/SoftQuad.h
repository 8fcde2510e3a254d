// A picture that is turned, or thinner than a pixel, with smooth edges. The window has no multisampling, so the picture gets a
// clear rim of one pixel: each pixel shows as much of it as lies there, on every graphics card.
#pragma once

#include <array>

#include "engine/core/Math.h"

namespace engine {

// The sides on which a picture ends. Where its next part begins nothing is smoothed, or the ground would shine through.
struct Ends {
    bool left = true, bottom = true, right = true, top = true;
};
inline constexpr Ends kGoesOn{false, false, false, false};

struct SoftQuad {
    // Pixels: where the corners lie, from the bottom left to the left top and on around.
    SoftQuad(const std::array<Vec2, 4>& pixels, const Ends& ends);

    // Sides that lie along the pixels are as sharp as can be.
    static bool IsNeeded(const std::array<Vec2, 4>& pixels, const Ends& ends);

    struct Corner {
        Vec2 pixel;
        Vec2 part;  // of the picture, from the bottom left
        float alpha;
    };
    std::array<Corner, 8> corners;  // those of the rim, then those within it
    static constexpr std::array<int, 30> kTriangles{0, 1, 5, 0, 5, 4, 1, 2, 6, 1, 6, 5, 2, 3, 7,
                                                    2, 7, 6, 3, 0, 4, 3, 4, 7, 4, 5, 6, 4, 6, 7};
};

}  // namespace engine
