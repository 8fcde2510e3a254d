// SDL's software renderer cannot cut anything out, nor lay what was drawn into a texture over a picture with soft edges. This
// does it pixel by pixel.
#pragma once

#include <span>

#include "engine/draw/Texture.h"

struct SDL_Rect;
struct SDL_Renderer;
struct SDL_Vertex;

namespace engine {

// Draws into the current target, and only within the area (pixels).
void MixByHand(SDL_Renderer* renderer, SDL_Texture* picture, std::span<const SDL_Vertex> corners, std::span<const int> indices,
               Blend blend, const SDL_Rect& area);

}  // namespace engine
