#include "engine/draw/Painter.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstddef>
#include <utility>

#include <SDL.h>

namespace engine {

namespace {

SDL_BlendMode ModeOf(Blend blend) {
    auto scaled = [](SDL_BlendFactor source, SDL_BlendFactor below) {
        return SDL_ComposeCustomBlendMode(source, below, SDL_BLENDOPERATION_ADD, source, below, SDL_BLENDOPERATION_ADD);
    };
    static const SDL_BlendMode erase = scaled(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
    static const SDL_BlendMode keep = scaled(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA);
    static const SDL_BlendMode premultiplied = scaled(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
    static const SDL_BlendMode darken =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_REV_SUBTRACT,
                                   SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_REV_SUBTRACT);
    switch (blend) {
        case Blend::Normal:
            return SDL_BLENDMODE_BLEND;
        case Blend::Add:
            return SDL_BLENDMODE_ADD;
        case Blend::Erase:
            return erase;
        case Blend::Keep:
            return keep;
        case Blend::Premultiplied:
            return premultiplied;
        case Blend::Darken:
            return darken;
        case Blend::None:
            return SDL_BLENDMODE_NONE;
    }
    return SDL_BLENDMODE_BLEND;
}

std::uint32_t Pack(const Color& color, Blend blend) {
    auto byte = [](float part) { return Uint8(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    float shade = blend == Blend::Premultiplied ? std::clamp(color.a, 0.0f, 1.0f) : 1;
    SDL_Color packed{byte(color.r * shade), byte(color.g * shade), byte(color.b * shade), byte(color.a)};
    return std::bit_cast<std::uint32_t>(packed);
}

// SDL refuses a whole batch for one coordinate that rounding took past the edge.
Vec2 OnTexture(Vec2 uv) { return {std::clamp(uv.x, 0.0f, 1.0f), std::clamp(uv.y, 0.0f, 1.0f)}; }

// The smallest box that holds both.
Box Both(const Box& a, const Box& b) {
    return {{std::min(a.min.x, b.min.x), std::min(a.min.y, b.min.y)}, {std::max(a.max.x, b.max.x), std::max(a.max.y, b.max.y)}};
}

}  // namespace

Painter::Painter(SDL_Renderer* renderer) : _renderer(renderer), _life(std::make_shared<Painter* const>(this)) {
    static_assert(sizeof(Corner) == sizeof(SDL_Vertex) && offsetof(Corner, color) == offsetof(SDL_Vertex, color) &&
                  offsetof(Corner, uv) == offsetof(SDL_Vertex, tex_coord));
}

Painter::~Painter() = default;

Vec2 Painter::TargetSize() const {
    int width = 0, height = 0;
    if (_targets.empty())
        SDL_GetRendererOutputSize(_renderer, &width, &height);
    else
        SDL_QueryTexture(_targets.back().texture, nullptr, nullptr, &width, &height);
    return {float(width), float(height)};
}

Painter::Clip Painter::CurrentClip() const {
    std::size_t outside = _targets.empty() ? 0 : _targets.back().clips;
    return _clips.size() > outside ? _clips.back() : Clip{};
}

// A shape may join an earlier batch as long as nothing that came after that one lies under the shape.
// Null when the clip leaves nothing of it.
Painter::Batch* Painter::BatchFor(const Texture* texture, Blend blend, const Box& bounds) {
    constexpr std::size_t kLookBack = 12;
    SDL_Texture* handle = texture ? texture->Handle() : nullptr;
    Clip clip = CurrentClip();
    Box shown = bounds;
    if (clip.width == 0 || clip.height == 0) return nullptr;
    if (clip.width > 0) {
        Box inside = Box::At({float(clip.x), float(clip.y)}, {float(clip.width), float(clip.height)});
        if (!inside.Touches(bounds)) return nullptr;
        shown = bounds.Common(inside);
    }
    for (std::size_t i = _open; i > 0 && i + kLookBack > _open; --i) {
        Batch& batch = _batches[i - 1];
        if (batch.texture == handle && batch.blend == blend && batch.clip == clip) {
            batch.bounds = Both(batch.bounds, shown);
            return &batch;
        }
        if (batch.bounds.Touches(shown)) break;
    }
    if (_open == _batches.size()) {
        _batches.emplace_back();
        _batches.back().corners.reserve(512);
        _batches.back().indices.reserve(768);
    }
    Batch& batch = _batches[_open++];
    batch.texture = handle;
    batch.blend = blend;
    batch.clip = clip;
    batch.bounds = shown;
    return &batch;
}

void Painter::Quad(const Texture* texture, const std::array<Vec2, 4>& corners, const Box& uv, const Color& color, Blend blend) {
    std::array<Vec2, 4> pixels{_view * corners[0], _view * corners[1], _view * corners[2], _view * corners[3]};
    Batch* batch = BatchFor(texture, blend, Box::Holding(pixels));
    if (!batch) return;
    std::uint32_t packed = Pack(color, blend);
    Vec2 low = OnTexture(uv.min), high = OnTexture(uv.max);
    int first = int(batch->corners.size());
    batch->corners.insert(batch->corners.end(), {{pixels[0], packed, {low.x, high.y}},
                                                 {pixels[1], packed, low},
                                                 {pixels[2], packed, {high.x, low.y}},
                                                 {pixels[3], packed, high}});
    batch->indices.insert(batch->indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Painter::Mesh(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices, Blend blend) {
    if (vertices.empty() || indices.empty()) return;
    Box bounds{_view * vertices[0].position, _view * vertices[0].position};
    for (auto& vertex : vertices) bounds = Both(bounds, {_view * vertex.position, _view * vertex.position});
    Batch* batch = BatchFor(texture, blend, bounds);
    if (!batch) return;
    int first = int(batch->corners.size());
    for (auto& vertex : vertices)
        batch->corners.push_back({_view * vertex.position, Pack(vertex.color, blend), OnTexture(vertex.uv)});
    for (int index : indices) batch->indices.push_back(first + index);
}

void Painter::Cover(const Texture* texture, const Color& color, Blend blend, Vec2 shift) {
    const Vec2 size = TargetSize();
    const Placement view = std::exchange(_view, {1, 0, 0, 1, shift.x, shift.y});
    Quad(texture, {Vec2{0, size.y}, {0, 0}, {size.x, 0}, size}, {{0, 0}, {1, 1}}, color, blend);
    _view = view;
}

void Painter::PushClip(const Box& rect) { PushClip(Placement{} * rect); }

void Painter::PushClip(const std::array<Vec2, 4>& corners) {
    Box pixels = Box::Holding({_view * corners[0], _view * corners[1], _view * corners[2], _view * corners[3]});
    Clip outer = CurrentClip();
    if (outer.width >= 0)
        pixels = pixels.Common(Box::At({float(outer.x), float(outer.y)}, {float(outer.width), float(outer.height)}));
    auto whole = [](float edge) { return int(std::lround(std::clamp(edge, -1e6f, 1e6f))); };
    int x = whole(pixels.min.x), y = whole(pixels.min.y);
    _clips.push_back({x, y, whole(pixels.max.x) - x, whole(pixels.max.y) - y});
}

void Painter::PopClip() { _clips.pop_back(); }

void Painter::BeginTarget(Texture& target, const Placement& worldToPixels, bool clear) {
    Flush();
    _targets.push_back({target.Handle(), _view, _clips.size()});
    _view = worldToPixels;
    SDL_SetRenderTarget(_renderer, target.Handle());
    if (clear) {
        SDL_SetRenderDrawColor(_renderer, 0, 0, 0, 0);
        SDL_RenderClear(_renderer);
    }
}

void Painter::EndTarget() {
    Flush();
    _view = _targets.back().view;
    _targets.pop_back();
    SDL_SetRenderTarget(_renderer, _targets.empty() ? nullptr : _targets.back().texture);
}

void Painter::Flush() {
    for (std::size_t i = 0; i < _open; ++i) {
        Batch& batch = _batches[i];
        SDL_Rect clip{batch.clip.x, batch.clip.y, batch.clip.width, batch.clip.height};
        SDL_RenderSetClipRect(_renderer, batch.clip.width < 0 ? nullptr : &clip);
        if (batch.texture)
            SDL_SetTextureBlendMode(batch.texture, ModeOf(batch.blend));
        else
            SDL_SetRenderDrawBlendMode(_renderer, ModeOf(batch.blend));
        SDL_RenderGeometry(_renderer, batch.texture, reinterpret_cast<const SDL_Vertex*>(batch.corners.data()),
                           int(batch.corners.size()), batch.indices.data(), int(batch.indices.size()));
        batch.corners.clear();
        batch.indices.clear();
    }
    if (_open > 0) SDL_RenderSetClipRect(_renderer, nullptr);
    _sent += int(_open);
    _open = 0;
}

void Painter::FlushUsesOf(const Texture& texture) {
    for (std::size_t i = 0; i < _open; ++i)
        if (_batches[i].texture == texture.Handle()) return Flush();
}

bool Painter::IsWatched() const { return !(SDL_GetWindowFlags(SDL_RenderGetWindow(_renderer)) & SDL_WINDOW_HIDDEN); }

void Painter::BeginFrame(const Color& background) {
    _sent = 0;
    SDL_Color color = std::bit_cast<SDL_Color>(Pack(background.WithAlpha(1), Blend::None));
    SDL_SetRenderDrawColor(_renderer, color.r, color.g, color.b, color.a);
    SDL_RenderClear(_renderer);
}

void Painter::EndFrame() {
    Flush();
    SDL_RenderPresent(_renderer);
    constexpr int kUnseenAhead = 8;
    if (!IsWatched() && ++_unseen % kUnseenAhead == 0) Finish();
}

void Painter::Finish() {
    Uint32 pixel;
    const SDL_Rect corner{0, 0, 1, 1};
    SDL_RenderReadPixels(_renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
}

}  // namespace engine
