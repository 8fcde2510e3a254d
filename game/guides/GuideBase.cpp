#include "game/guides/GuideBase.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/RectLayout.h"
#include "engine/ui/Input.h"
#include "game/guides/GuideMask.h"

namespace Taplo {

using engine::Box;
using engine::Vec2;

void GuideBase::Guide(engine::SceneObject& target, float scale, float duration) {
    const bool isFirst = !_target;
    _target = target;
    const Box wanted = Wanted();
    _start = isFirst ? Box::Around(wanted.Center(), wanted.Size() * scale)
                     : Box::Around(Object().LocalPosition().XY(), Rect()->Size());
    _slide.Kill();
    _way = duration > 0 ? 0 : 1;
    if (duration > 0) {
        _slide = engine::TweenNumber(0, 1, duration, [this](double way) { _way = float(way); });
        _slide.SetEase(engine::Ease::OutCubic).SetTarget(this);
    }
    Lie();
}

void GuideBase::LateUpdate() {
    if (_target) Lie();
}

bool GuideBase::IsTouchable(const engine::PointerEvent& event) const {
    return !_target || !PlaceOf(*_target).Contains(event.world);
}

Box GuideBase::PlaceOf(const engine::SceneObject& target) {
    if (const auto* rect = target.Rect()) return Box::Holding(rect->WorldCorners());
    return Box::Holding(target.World() * Box::Around({}, target.Get<engine::SpriteRenderer>()->DrawnSize()));
}

Box GuideBase::Wanted() const {
    const Box place = PlaceOf(*_target);
    const engine::SceneObject& parent = *Object().Parent();
    return Box::Around(parent.ToLocal(place.Center()), WindowSize(parent.ToLocal(place.max) - parent.ToLocal(place.min)));
}

void GuideBase::Lie() {
    const Box wanted = Wanted();
    const Vec2 size = _start.Size() + (wanted.Size() - _start.Size()) * _way;
    Object().SetLocalPosition(_start.Center() + (wanted.Center() - _start.Center()) * _way);
    Rect()->SetSize(size);
    Get<GuideMask>()->corner = CornerOf(size);
}

}  // namespace Taplo
