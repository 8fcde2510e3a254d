#include "engine/draw/DirtyRects.h"

#include <algorithm>
#include <cmath>

namespace engine {

Box Both(const Box& a, const Box& b) {
    return {{std::min(a.min.x, b.min.x), std::min(a.min.y, b.min.y)}, {std::max(a.max.x, b.max.x), std::max(a.max.y, b.max.y)}};
}

static float Area(const Box& box) { return box.Width() * box.Height(); }

void DirtyRects::Add(const Box& change) {
    constexpr float kOneMore = 4000;  // pixels that are drawn in the time that a further rectangle costs
    const Box inside = change.Common(_window);
    if (inside.Width() <= 0 || inside.Height() <= 0) return;
    if (std::ranges::any_of(All(), [&](const Box& rect) { return rect.Common(inside) == inside; })) return;
    Box rect{{std::floor(inside.min.x), std::floor(inside.min.y)}, {std::ceil(inside.max.x), std::ceil(inside.max.y)}};
    const auto loss = [&](const Box& other) {
        return other.Touches(rect) ? 0 : Area(Both(other, rect)) - Area(other) - Area(rect);
    };
    while (_count > 0) {
        Box& nearest = *std::ranges::min_element(std::span(_rects).first(_count), {}, loss);
        if (loss(nearest) > kOneMore && _count < _rects.size()) break;
        rect = Both(nearest, rect);  // which may reach others now
        nearest = _rects[--_count];
    }
    _rects[_count++] = rect;
}

}  // namespace engine
