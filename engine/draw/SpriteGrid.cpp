#include "engine/draw/SpriteGrid.h"

namespace engine {

namespace {

// One direction of a picture and of the rectangle that it fills.
struct Side {
    float low, high;  // of the rectangle
    float size;       // of the picture, clear edges included
    float trimLow, trimHigh;
    float borderLow, borderHigh;
    float uvLow, uvHigh;

    // From a place in the picture to the rectangle.
    float Place(float at, bool isSliced, float borderScale) const {
        if (!isSliced) return Lerp(low, high, at / size);
        if (at <= borderLow) return low + at * borderScale;
        if (at >= size - borderHigh) return high - (size - at) * borderScale;
        float part = (at - borderLow) / (size - borderLow - borderHigh);
        return Lerp(low + borderLow * borderScale, high - borderHigh * borderScale, part);
    }
    float Uv(float at) const { return Lerp(uvLow, uvHigh, (at - trimLow) / (size - trimLow - trimHigh)); }

    // By how much the borders shrink to fit.
    float BorderScale() const { return std::min(1.0f, (high - low) / std::max(borderLow + borderHigh, 1e-3f)); }
};

}  // namespace

SpriteGrid::SpriteGrid(const Sprite& sprite, const Box& rect, bool isSliced) {
    const Vec4 &trim = sprite.trim, &border = sprite.border;
    Side x{rect.min.x, rect.max.x, sprite.size.x, trim.x, trim.z, border.x, border.z, sprite.uv.min.x, sprite.uv.max.x};
    Side y{rect.min.y, rect.max.y, sprite.size.y, trim.y, trim.w, border.y, border.w, sprite.uv.max.y, sprite.uv.min.y};
    float borderScale = std::min(x.BorderScale(), y.BorderScale());  // the same for both, so that round corners stay round

    auto fill = [&](Lines& lines, const Side& side) {
        float first = side.trimLow, last = side.size - side.trimHigh;
        std::array<float, 4> at{first, last};
        if (isSliced) {
            lines.parts = 3;
            at = {first, std::clamp(side.borderLow, first, last), std::clamp(side.size - side.borderHigh, first, last), last};
        }
        for (int i = 0; i <= lines.parts; ++i) {
            lines.place[i] = side.Place(at[i], isSliced, borderScale);
            lines.uv[i] = side.Uv(at[i]);
        }
    };
    fill(_x, x);
    fill(_y, y);
}

}  // namespace engine
