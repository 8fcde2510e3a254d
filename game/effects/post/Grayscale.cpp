#include "game/effects/post/Grayscale.h"

#include "engine/core/Log.h"
#include "engine/draw/Painter.h"
#include "engine/scene/ComponentType.h"

namespace Taplo::Post {

using engine::Blend;

static const auto type =
    engine::Describe<Grayscale>("Grayscale").Is<engine::ImageEffect>().Field("intensity", &Grayscale::intensity);

void Grayscale::Animate(double seconds, double target) {
    _change.Kill();
    _change = engine::TweenNumber(intensity, target, float(seconds), [this](double value) { SetIntensity(float(value)); });
    _change.SetTarget(this);
}

// Each colour gets its share of the two others: the picture is added to itself with its colours in other places.
void Grayscale::Show(engine::Painter& painter, const engine::Texture& picture) {
    const float red = 0.3f * intensity, green = 0.59f * intensity, blue = 0.11f * intensity, own = 1 - intensity;
    if (!picture.TurnColors(1)) {
        _isImpossible = true;
        engine::LogError("this graphics card cannot turn pictures grey");
        return painter.Cover(&picture, {}, Blend::None);
    }
    painter.Cover(&picture, {green, blue, red}, Blend::None);
    picture.TurnColors(2);
    painter.Cover(&picture, {blue, red, green}, Blend::Add);
    picture.TurnColors(0);
    painter.Cover(&picture, {own + red, own + green, own + blue}, Blend::Add);
}

}  // namespace Taplo::Post
