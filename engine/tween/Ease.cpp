#include "engine/tween/Ease.h"

#include <cmath>

namespace engine {

namespace {

// Every ease is written once, as its "in" form; the others are that curve turned round or joined to itself.
enum class Half { In, Out, InOut };

float Bounce(float u) {  // the "out" form
    constexpr float kHeight = 7.5625f, kWidth = 2.75f;
    if (u < 1 / kWidth) return kHeight * u * u;
    if (u < 2 / kWidth) return u -= 1.5f / kWidth, kHeight * u * u + 0.75f;
    if (u < 2.5f / kWidth) return u -= 2.25f / kWidth, kHeight * u * u + 0.9375f;
    return u -= 2.625f / kWidth, kHeight * u * u + 0.984375f;
}

float Elastic(float u, float duration, float amplitude, float period) {  // the "out" form
    if (u == 0) return 0;
    const float height = std::max(amplitude, 1.0f);
    const float shift = period / (2 * kPi) * std::asin(1 / height);  // a quarter of the period at height 1
    return height * std::exp2(-10 * u) * std::sin((u * duration - shift) * 2 * kPi / period) + 1;
}

template <class Curve>
float Shaped(Half half, float u, Curve in) {
    switch (half) {
        case Half::In:
            return in(u);
        case Half::Out:
            return 1 - in(1 - u);
        case Half::InOut:
            return u < 0.5f ? in(2 * u) / 2 : 1 - in(2 - 2 * u) / 2;
    }
    return u;
}

}  // namespace

float EaseAt(const EaseSettings& settings, float elapsed, float duration) {
    const float u = duration > 0 ? std::clamp(elapsed / duration, 0.0f, 1.0f) : 1;
    if (settings.curve) return settings.curve->At(u);
    if (u == 0 || u == 1) return u;
    if (settings.ease == Ease::Linear) return u;

    const int number = int(settings.ease) - 1;
    const Half half = Half(number % 3);
    switch (Ease(number / 3 * 3 + 1)) {
        case Ease::InSine:
            return Shaped(half, u, [](float x) { return 1 - std::cos(x * kPi / 2); });
        case Ease::InQuad:
            return Shaped(half, u, [](float x) { return x * x; });
        case Ease::InCubic:
            return Shaped(half, u, [](float x) { return x * x * x; });
        case Ease::InQuart:
            return Shaped(half, u, [](float x) { return x * x * x * x; });
        case Ease::InExpo:
            return Shaped(half, u, [](float x) { return x == 0 ? 0 : std::exp2(10 * (x - 1)); });
        case Ease::InCirc:
            return Shaped(half, u, [](float x) { return 1 - std::sqrt(1 - x * x); });
        case Ease::InBounce:
            return Shaped(half, u, [](float x) { return 1 - Bounce(1 - x); });
        case Ease::InBack: {
            const float overshoot = settings.amplitude * (half == Half::InOut ? 1.525f : 1);
            return Shaped(half, u, [overshoot](float x) { return x * x * ((overshoot + 1) * x - overshoot); });
        }
        case Ease::InElastic: {
            const float period = settings.period > 0 ? settings.period : duration * (half == Half::InOut ? 0.45f : 0.3f);
            return Shaped(half, u, [&](float x) { return 1 - Elastic(1 - x, duration, settings.amplitude, period); });
        }
        default:
            return u;
    }
}

}  // namespace engine
