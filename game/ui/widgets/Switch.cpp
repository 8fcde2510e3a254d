#include "game/ui/widgets/Switch.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"
#include "engine/tween/Tween.h"

namespace Taplo {

static const auto type = engine::Describe<Switch>("Switch").Is<Button>().Field("on", &Switch::on).Field("off", &Switch::off);

// From where it is on the other mark.
static void SlideKnob(engine::SceneObject& mark) {
    engine::RectLayout& knob = *mark.Find("knob_img")->Rect();
    engine::The<engine::Tweens>().Kill(knob, true);
    const engine::Vec2 place = knob.AnchoredPosition();
    knob.SetAnchoredPosition({-place.x, place.y});
    TweenAnchoredPosition(knob, place, 0.15f).SetEase(engine::Ease::OutSine);
}

void Switch::Show(bool isOn) {
    const bool slides = std::exchange(_wasShown, true) && isOn != IsOn();
    on->SetActive(isOn);
    off->SetActive(!isOn);
    if (slides) SlideKnob(isOn ? *on : *off);
}

}  // namespace Taplo
