#include "engine/draw/HandMixer.h"

#include <algorithm>
#include <memory>
#include <vector>

#include <SDL.h>

namespace engine {

static SDL_Color Mix(SDL_Color below, SDL_Color above, Blend blend) {
    const auto share = [](Uint8 part, int opacity) { return Uint8((part * opacity + 127) / 255); };
    const auto each = [&](auto mix) {
        return SDL_Color{mix(below.r, above.r), mix(below.g, above.g), mix(below.b, above.b), mix(below.a, above.a)};
    };
    switch (blend) {
        case Blend::Erase:
            return each([&](Uint8 part, Uint8) { return share(part, 255 - above.a); });
        case Blend::Keep:
            return each([&](Uint8 part, Uint8) { return share(part, above.a); });
        case Blend::Premultiplied:
            return each([&](Uint8 part, Uint8 own) { return Uint8(std::min(255, own + share(part, 255 - above.a))); });
        default:
            return below;
    }
}

void MixByHand(SDL_Renderer* renderer, SDL_Texture* picture, std::span<const SDL_Vertex> corners, std::span<const int> indices,
               Blend blend, const SDL_Rect& area) {
    const std::unique_ptr<SDL_Texture, decltype(&SDL_DestroyTexture)> sheet(
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, area.w, area.h), SDL_DestroyTexture);
    if (!sheet) return;
    const int row = 4 * area.w;
    const auto read = [&](const SDL_Rect& from) {
        std::vector<SDL_Color> pixels(std::size_t(area.w) * std::size_t(area.h));
        SDL_RenderReadPixels(renderer, &from, SDL_PIXELFORMAT_RGBA32, pixels.data(), row);
        return pixels;
    };
    std::vector<SDL_Color> below = read(area);

    std::vector<SDL_Vertex> moved(corners.begin(), corners.end());
    for (SDL_Vertex& corner : moved) corner.position = {corner.position.x - float(area.x), corner.position.y - float(area.y)};
    SDL_Texture* target = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, sheet.get());
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    const SDL_BlendMode alone = blend == Blend::Premultiplied ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND;
    picture ? SDL_SetTextureBlendMode(picture, alone) : SDL_SetRenderDrawBlendMode(renderer, alone);
    SDL_RenderGeometry(renderer, picture, moved.data(), int(moved.size()), indices.data(), int(indices.size()));
    const std::vector<SDL_Color> above = read({0, 0, area.w, area.h});

    std::ranges::transform(below, above, below.begin(), [blend](SDL_Color a, SDL_Color b) { return Mix(a, b, blend); });
    SDL_SetRenderTarget(renderer, target);
    SDL_UpdateTexture(sheet.get(), nullptr, below.data(), row);
    SDL_SetTextureBlendMode(sheet.get(), SDL_BLENDMODE_NONE);
    SDL_RenderCopy(renderer, sheet.get(), nullptr, &area);
}

}  // namespace engine
