#include <algorithm>

#include "engine/scene/ComponentType.h"
#include "engine/tween/Ease.h"

namespace engine {

template <>
const EnumNames<Ease>& NamesOf<Ease>() {
    static const EnumNames<Ease> names{{"linear", Ease::Linear},
                                       {"inSine", Ease::InSine},
                                       {"outSine", Ease::OutSine},
                                       {"inOutSine", Ease::InOutSine},
                                       {"inQuad", Ease::InQuad},
                                       {"outQuad", Ease::OutQuad},
                                       {"inOutQuad", Ease::InOutQuad},
                                       {"inCubic", Ease::InCubic},
                                       {"outCubic", Ease::OutCubic},
                                       {"inOutCubic", Ease::InOutCubic},
                                       {"inQuart", Ease::InQuart},
                                       {"outQuart", Ease::OutQuart},
                                       {"inOutQuart", Ease::InOutQuart},
                                       {"inExpo", Ease::InExpo},
                                       {"outExpo", Ease::OutExpo},
                                       {"inOutExpo", Ease::InOutExpo},
                                       {"inCirc", Ease::InCirc},
                                       {"outCirc", Ease::OutCirc},
                                       {"inOutCirc", Ease::InOutCirc},
                                       {"inBack", Ease::InBack},
                                       {"outBack", Ease::OutBack},
                                       {"inOutBack", Ease::InOutBack},
                                       {"inElastic", Ease::InElastic},
                                       {"outElastic", Ease::OutElastic},
                                       {"inOutElastic", Ease::InOutElastic},
                                       {"inBounce", Ease::InBounce},
                                       {"outBounce", Ease::OutBounce},
                                       {"inOutBounce", Ease::InOutBounce}};
    return names;
}

float EaseCurve::At(float part) const {
    if (points.empty()) return part;
    if (part <= points.front().x) return points.front().y;
    if (part >= points.back().x) return points.back().y;

    const auto after = std::upper_bound(points.begin(), points.end(), part, [](float x, Vec2 point) { return x < point.x; });
    const auto i = std::size_t(after - points.begin()) - 1;
    const auto slope = [this](std::size_t from) {
        const Vec2 way = points[from + 1] - points[from];
        return way.x > 0 ? way.y / way.x : 0;
    };
    // Level where the curve turns.
    const auto tangent = [&](std::size_t at) {
        if (at == 0) return slope(0);
        if (at + 1 == points.size()) return slope(at - 1);
        const float before = slope(at - 1), next = slope(at);
        return before * next > 0 ? 2 * before * next / (before + next) : 0;
    };
    const float width = points[i + 1].x - points[i].x;
    const float t = (part - points[i].x) / width, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * points[i].y + (t3 - 2 * t2 + t) * width * tangent(i) + (3 * t2 - 2 * t3) * points[i + 1].y +
           (t3 - t2) * width * tangent(i + 1);
}

void ReadValue(const Attribute& from, std::shared_ptr<const EaseCurve>& into) {
    auto curve = std::make_shared<EaseCurve>();
    ReadValue(from, curve->points);
    const auto& points = curve->points;
    if (!std::ranges::is_sorted(points, {}, &Vec2::x) || points.front().x != 0 || points.back().x != 1)
        from.Fail("not a curve from 0 to 1, such as \"0,0 0.7,1.1 1,1\"");
    into = std::move(curve);
}

}  // namespace engine
