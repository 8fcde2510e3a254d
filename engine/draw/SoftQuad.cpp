#include "engine/draw/SoftQuad.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// One direction of the quad, which reaches from 0 to 1 in it.
struct Across {
    float outerLow = 0, innerLow = 0, innerHigh = 1, outerHigh = 1;
    float alpha = 1;

    // `half` is half a pixel, in parts of the quad.
    Across(float half, bool endsLow, bool endsHigh) {
        const bool isThin = endsLow && endsHigh && half > 0.5f;
        const float inner = isThin ? 1 - half : std::min(half, 0.5f);
        if (endsLow) outerLow = -half, innerLow = inner;
        if (endsHigh) outerHigh = 1 + half, innerHigh = 1 - inner;
        if (isThin) alpha = 0.5f / half;
    }
};

float AreaOf(Vec2 right, Vec2 up) { return std::abs(right.x * up.y - right.y * up.x); }

}  // namespace

bool SoftQuad::IsNeeded(const std::array<Vec2, 4>& pixels, const Ends& ends) {
    constexpr float kUnseen = 0.05f;  // pixels
    const auto smaller = [](Vec2 side) { return std::min(std::abs(side.x), std::abs(side.y)); };
    const auto larger = [](Vec2 side) { return std::max(std::abs(side.x), std::abs(side.y)); };
    const Vec2 right = pixels[3] - pixels[0], up = pixels[1] - pixels[0];
    if (smaller(right) <= kUnseen && smaller(up) <= kUnseen)
        return (larger(right) < 1 && ends.left && ends.right) || (larger(up) < 1 && ends.bottom && ends.top);
    // What turns in space may look like a splinter for a moment. A rim would reach far beyond its points.
    return AreaOf(right, up) >= 0.1f * right.Length() * up.Length();
}

SoftQuad::SoftQuad(const std::array<Vec2, 4>& pixels, const Ends& ends) {
    const Vec2 right = pixels[3] - pixels[0], up = pixels[1] - pixels[0];
    const float area = std::max(AreaOf(right, up), 1e-3f);
    // Seen along a side that runs aslant, a pixel is wider.
    const auto halfPixelFrom = [area](Vec2 side) { return (std::abs(side.x) + std::abs(side.y)) / 2 / area; };
    const Across x(halfPixelFrom(up), ends.left, ends.right), y(halfPixelFrom(right), ends.bottom, ends.top);

    const auto corner = [&](float partRight, float partUp, float alpha) {
        return Corner{pixels[0] + right * partRight + up * partUp,
                      {std::clamp(partRight, 0.0f, 1.0f), std::clamp(partUp, 0.0f, 1.0f)},
                      alpha};
    };
    const float alpha = x.alpha * y.alpha;
    corners = {corner(x.outerLow, y.outerLow, 0),       corner(x.outerLow, y.outerHigh, 0),
               corner(x.outerHigh, y.outerHigh, 0),     corner(x.outerHigh, y.outerLow, 0),
               corner(x.innerLow, y.innerLow, alpha),   corner(x.innerLow, y.innerHigh, alpha),
               corner(x.innerHigh, y.innerHigh, alpha), corner(x.innerHigh, y.innerLow, alpha)};
}

}  // namespace engine
