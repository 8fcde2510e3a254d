// Takes the colours of what its camera shows.
//
//     camera.Get<Grayscale>()->Animate(0.8, 1);  // within so many seconds
#pragma once

#include "engine/draw/ImageEffect.h"
#include "engine/tween/Tween.h"

namespace Taplo::Post {

class Grayscale : public engine::ImageEffect {
public:
    float intensity = 0;  // 1 leaves no colour, 0 switches it off

    void Animate(double seconds, double target);  // in place of what an earlier call began
    void SetIntensity(float value) { intensity = value; }

    bool IsAtWork() const override { return intensity != 0 && !_isImpossible; }
    void Show(engine::Painter& painter, const engine::Texture& picture) override;

private:
    engine::Tween _change;
    bool _isImpossible = false;  // on this graphics card: the colours stay
};

}  // namespace Taplo::Post
