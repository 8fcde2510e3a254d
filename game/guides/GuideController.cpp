#include "game/guides/GuideController.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"
#include "game/guides/GuideShapes.h"

namespace engine {

template <>
const EnumNames<Taplo::GuideShape>& NamesOf<Taplo::GuideShape>() {
    static const EnumNames<Taplo::GuideShape> names{{"rect", Taplo::GuideShape::Rect}, {"circle", Taplo::GuideShape::Circle}};
    return names;
}

}  // namespace engine

namespace Taplo {

static const auto circle = engine::Describe<CircleGuide>("CircleGuide");
static const auto rect =
    engine::Describe<RectGuide>("RectGuide").Field("share", &RectGuide::share).Field("size", &RectGuide::size);
static const auto type = engine::Describe<GuideController>("GuideController")
                             .Field("button", &GuideController::button)
                             .Field("words", &GuideController::words);

void GuideController::Created() {
    _circle = Object().GetOrAdd<CircleGuide>();
    _rect = Object().GetOrAdd<RectGuide>();
}

void GuideController::Guide(engine::SceneObject& target, GuideShape shape, float scale, float duration) {
    _target = target;
    const bool isRound = shape == GuideShape::Circle;
    _circle->SetEnabled(isRound);
    _rect->SetEnabled(!isRound);
    isRound ? _circle->Guide(target, scale, duration) : _rect->Guide(target, scale, duration);
    LateUpdate();
}

bool GuideController::HasTarget() const { return _target && _target->IsActive(); }

// The words lie where there is more room, and leave some for a hand.
void GuideController::LateUpdate() {
    constexpr float kHand = 150;
    if (!_target) return;
    const engine::Box place = GuideBase::PlaceOf(*_target);
    if (button) {
        const engine::SceneObject& parent = *button->Parent();
        button->SetLocalPosition(parent.ToLocal(place.Center()));
        button->Rect()->SetSize(parent.ToLocal(place.max) - parent.ToLocal(place.min));
    }
    if (words) {
        const engine::SceneObject& parent = *words->Parent();
        const float reach = kHand + words->Rect()->Size().y / 2;
        const bool isHigh = parent.ToLocal(place.Center()).y > 0;
        const float y = isHigh ? parent.ToLocal(place.min).y - reach : parent.ToLocal(place.max).y + reach;
        words->SetLocalPosition({words->LocalPosition().x, y});
    }
}

}  // namespace Taplo
