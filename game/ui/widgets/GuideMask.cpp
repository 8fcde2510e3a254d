#include "game/ui/widgets/GuideMask.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"

namespace Taplo {

using engine::Box;
using engine::Vec2;

static const auto type = engine::Describe<GuideMask>("GuideMask").Field("button", &GuideMask::button);

void GuideMask::SetGuide(engine::SceneObject& target) {
    constexpr float kFirst = 3, kSeconds = 0.35f;
    const bool isFirst = !_target;
    _target = target;
    const Box wanted = Wanted();
    _start = isFirst ? Box::Around(wanted.Center(), wanted.Size() * kFirst)
                     : Box::Around(Object().LocalPosition().XY(), Rect()->Size());
    _way = 0;
    _slide.Kill();
    _slide = engine::TweenNumber(0, 1, kSeconds, [this](double way) { _way = float(way); });
    _slide.SetEase(engine::Ease::OutCubic).SetTarget(this);
    Lie();
}

void GuideMask::SetDark(bool on) {
    Get<engine::Graphic>()->SetEnabled(on);
    Object().Find("around")->SetActive(on);
}

void GuideMask::LateUpdate() {
    if (_target) Lie();
}

constexpr float kShare = 0.9f;  // a little smaller than the target, so that nothing of what lies around it shows

// Without the shadow that its picture may throw.
static Box PlaceOf(const engine::SceneObject& target) {
    if (const auto* rect = target.Rect()) return Box::Holding(rect->WorldCorners());
    return Box::Holding(target.World() * Box::Around({}, target.Get<engine::SpriteRenderer>()->DrawnSize()));
}

Box GuideMask::Wanted() const {
    const Box bounds = PlaceOf(*_target);
    const engine::SceneObject& parent = *Object().Parent();
    const Vec2 size = parent.ToLocal(bounds.max) - parent.ToLocal(bounds.min);
    return Box::Around(parent.ToLocal(bounds.Center()), size * kShare);
}

void GuideMask::Lie() {
    const Box wanted = Wanted();
    Object().SetLocalPosition(_start.Center() + (wanted.Center() - _start.Center()) * _way);
    Rect()->SetSize(_start.Size() + (wanted.Size() - _start.Size()) * _way);
    if (!button) return;
    button->SetLocalPosition(wanted.Center());
    button->Rect()->SetSize(wanted.Size() / kShare);
}

}  // namespace Taplo
