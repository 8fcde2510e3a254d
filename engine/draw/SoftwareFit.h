// SDL's software renderer draws some pictures with gaps, or not as they lie. Here they are made to fit it; what it cannot draw at
// all is up to HandMixer.
#pragma once

#include <array>

#include "engine/core/Math.h"

namespace engine {

class Texture;

// Both take the corners in pixels: bottom left, top left, top right, bottom right.
bool IsTooLargeForSoftware(const std::array<Vec2, 4>& corners);  // it would read beyond the texture: draw it in parts

// Returns the corner, 0 or 1, at which the line between the picture's two triangles has to begin.
int FitSoftware(const Texture* texture, std::array<Vec2, 4>& corners, Box& uv);

}  // namespace engine
