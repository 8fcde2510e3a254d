#include "engine/draw/Texture.h"

#include <algorithm>
#include <stdexcept>

#include <SDL.h>

#include "engine/draw/Painter.h"

namespace engine {

Texture::Texture(int width, int height) : _painter(The<Painter>().Life()), _width(width), _height(height) {
    SDL_Renderer* renderer = The<Painter>().Handle();
    _handle = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, width, height);
    if (!_handle) throw std::runtime_error(std::string("no room for a picture on the graphics card: ") + SDL_GetError());
    SDL_SetTextureScaleMode(_handle, SDL_ScaleModeLinear);

    // A new texture may hold anything. This clears it without sending its size in zeros.
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, _handle);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    SDL_SetRenderTarget(renderer, before);
}

Texture::Texture(SDL_Surface& pixels) : Texture(pixels.w, pixels.h) { Update(0, 0, pixels); }

Texture::~Texture() {
    auto painter = _painter.lock();
    if (!painter) return;
    (*painter)->FlushUsesOf(*this);
    SDL_DestroyTexture(_handle);
}

void Texture::Update(int x, int y, SDL_Surface& pixels, int firstRow, int rows) {
    auto painter = _painter.lock();
    if (!painter) return;
    rows = std::min(rows < 0 ? pixels.h : rows, pixels.h - firstRow);
    if (rows <= 0) return;
    (*painter)->FlushUsesOf(*this);

    SDL_Rect place{x, y + firstRow, pixels.w, rows};
    if (pixels.format->format == SDL_PIXELFORMAT_RGBA32) {
        SDL_UpdateTexture(_handle, &place, static_cast<Uint8*>(pixels.pixels) + firstRow * pixels.pitch, pixels.pitch);
        return;
    }
    SDL_Surface* converted = SDL_ConvertSurfaceFormat(&pixels, SDL_PIXELFORMAT_RGBA32, 0);
    if (!converted) throw std::runtime_error(std::string("a picture cannot be converted: ") + SDL_GetError());
    SDL_UpdateTexture(_handle, &place, static_cast<Uint8*>(converted->pixels) + firstRow * converted->pitch, converted->pitch);
    SDL_FreeSurface(converted);
}

}  // namespace engine
