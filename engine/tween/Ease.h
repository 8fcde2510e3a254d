// How a change runs between its ends.
#pragma once

#include <memory>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};

// A drawn curve: values over time from 0 to 1. Smooth, and never beyond its points.
struct EaseCurve {
    std::vector<Vec2> points;
    float At(float part) const;
};

// For template files: flyCurve="0,0 0.7,1.1 1,1"
struct Attribute;
void ReadValue(const Attribute& from, std::shared_ptr<const EaseCurve>& into);

struct EaseSettings {
    Ease ease = Ease::OutQuad;
    float amplitude = 1.70158f;  // the overshoot of the back eases; of the elastic ones the height, where less than 1 counts as 1
    float period = 0;            // of the elastic eases, in seconds; 0 takes 0.3 of the duration
    std::shared_ptr<const EaseCurve> curve = nullptr;  // instead of the ease, when there is one
};

// The part of the way that is covered after `elapsed` of `duration` seconds: 0 at the start, 1 at the end.
float EaseAt(const EaseSettings& settings, float elapsed, float duration);

}  // namespace engine
