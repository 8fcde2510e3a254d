#include "game/guides/GuideMask.h"

#include <algorithm>
#include <array>

#include "engine/draw/Painter.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"

namespace Taplo {

using engine::Box;
using engine::Color;
using engine::Vec2;

static const auto type = engine::Describe<GuideMask>("GuideMask").Is<engine::Graphic>();

namespace {

// The veil is made of rings around the window. The last one lies beyond the edges of any screen.
constexpr float kFar = 5000;
constexpr int kRings = 6;

// Every ring has as many points: the steps of the four round corners, from the upper right one on.
constexpr int kSteps = 12, kPoints = 4 * (kSteps + 1);

struct RingPoint {
    Vec2 corner;     // which one, seen from the middle
    Vec2 direction;  // from the corner's own middle
};
const std::array<RingPoint, kPoints> kRing = [] {
    constexpr std::array<Vec2, 4> kCorners{{{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};
    std::array<RingPoint, kPoints> points;
    for (int i = 0; i < kPoints; ++i) {
        const int corner = i / (kSteps + 1), step = i % (kSteps + 1);
        const float turn = engine::kPi / 2 * (float(corner) + float(step) / kSteps);
        points[std::size_t(i)] = {kCorners[std::size_t(corner)], {std::cos(turn), std::sin(turn)}};
    }
    return points;
}();

const std::array<int, 6 * kPoints*(kRings - 1)> kTriangles = [] {
    std::array<int, 6 * kPoints*(kRings - 1)> corners;
    auto next = corners.begin();
    for (int ring = 0; ring < kRings - 1; ++ring)
        for (int i = 0; i < kPoints; ++i) {
            const int a = ring * kPoints + i, b = ring * kPoints + (i + 1) % kPoints;
            for (const int corner : {a, b, a + kPoints, b, b + kPoints, a + kPoints}) *next++ = corner;
        }
    return corners;
}();

}  // namespace

Box GuideMask::WorldBounds() const { return Box::Holding(Object().World() * Box::Around({}, {2 * kFar, 2 * kFar})); }

void GuideMask::Paint(engine::Painter& painter, const Color& tint) {
    const float opacity = tint.a / color.a;  // of the page
    const Color rim = Color::Hex(0xfff7d6, opacity), glow = Color::Hex(0xc9b268, 0.87f * opacity);
    const struct {
        float out;  // from the window's edge
        Color color;
    } rings[kRings]{{-1, rim.WithAlpha(0)}, {1, rim}, {6, rim}, {9, glow}, {32, tint}, {kFar, tint}};

    const Vec2 half = Rect()->Size() * 0.5f;
    const float radius = std::min({corner, half.x, half.y});
    std::array<engine::Vertex, kPoints * kRings> vertices;
    auto vertex = vertices.begin();
    for (const auto& [out, shade] : rings)
        for (const auto& [side, direction] : kRing) {
            const Vec2 at = out == kFar ? side * kFar : side * (half - Vec2{radius, radius}) + direction * (radius + out);
            *vertex++ = {Object().World() * at, shade, {}};
        }
    painter.Mesh(nullptr, vertices, kTriangles);
}

}  // namespace Taplo
