#include "engine/anim/BentText.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "engine/anim/PictureFile.h"
#include "engine/draw/Painter.h"
#include "engine/tween/Ease.h"

namespace engine {

namespace {

constexpr int kStrips = 24;
constexpr float kSoftness = 0.5f;  // the part of the text that grows at the same time

constexpr auto kIndices = [] {
    std::array<int, kStrips * 6> indices{};
    for (int i = 0; i < kStrips; ++i) {
        const int low = 2 * i, corners[] = {low, low + 1, low + 2, low + 2, low + 1, low + 3};
        for (int k = 0; k < 6; ++k) indices[std::size_t(6 * i + k)] = corners[k];
    }
    return indices;
}();

}  // namespace

void PaintBentText(Painter& painter, const TextLayout& text, const Placement& place, const Color& tint, const TextBend& bend) {
    if (text.size.x <= 0 || bend.sweep <= 0) return;
    const float height = text.lines == 1 ? text.fontSize * 0.7f : text.size.y;  // of the letters
    const float ground = -height / 2;
    const float radius = bend.arc == 0 ? 0 : text.size.x / Radians(bend.arc);
    const auto bent = [&](Vec2 at) {
        if (radius == 0) return at;
        const float angle = at.x / radius, out = radius + at.y;
        return Vec2{std::sin(angle) * out, std::cos(angle) * out - radius};
    };
    const auto grown = [&](float x) {
        if (bend.sweep >= 1) return 1.0f;
        const float start = std::clamp(x / text.size.x + 0.5f, 0.0f, 1.0f) * (1 - kSoftness);
        return std::clamp((bend.sweep - start) / kSoftness, 0.0f, 1.0f);
    };

    for (auto& run : text.runs) {
        const bool isLetters = run.color == bend.color;
        std::array<Vertex, 2 * (kStrips + 1)> vertices;
        for (int i = 0; i <= kStrips; ++i) {
            const float part = float(i) / kStrips;
            const float x = Lerp(run.place.min.x, run.place.max.x, part), u = Lerp(run.uv.min.x, run.uv.max.x, part);
            const float growth = grown(x), stretch = EaseAt({.ease = Ease::OutBack}, growth, 1);
            for (int k = 0; k < 2; ++k) {
                const float y = k == 0 ? run.place.min.y : run.place.max.y;
                const float up = std::clamp((y - ground) / height, 0.0f, 1.0f);
                Color color = isLetters ? Lerp(bend.lowerColor, bend.color, up) : run.color;
                color.a *= std::min(1.0f, growth * 3);
                vertices[std::size_t(2 * i + k)] = {
                    place * bent({x, ground + (y - ground) * stretch}), color * tint, {u, k == 0 ? run.uv.max.y : run.uv.min.y}};
            }
        }
        painter.Mesh(run.texture.get(), vertices, kIndices);
    }
}

}  // namespace engine
