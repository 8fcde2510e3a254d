#include "engine/scene/RectLayout.h"

#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

Vec2 Between(Vec2 a, Vec2 b, Vec2 t) { return a + (b - a) * t; }

}  // namespace

void RectLayout::SetAnchorMin(Vec2 anchor) {
    if (_anchorMin == anchor) return;
    _anchorMin = anchor;
    Changed();
}

void RectLayout::SetAnchorMax(Vec2 anchor) {
    if (_anchorMax == anchor) return;
    _anchorMax = anchor;
    Changed();
}

void RectLayout::SetPivot(Vec2 pivot) {
    if (_pivot == pivot) return;
    _pivot = pivot;
    Changed();
}

void RectLayout::SetAnchoredPosition(Vec2 position) {
    if (_anchoredPosition == position) return;
    _anchoredPosition = position;
    Changed();
}

void RectLayout::SetSizeDelta(Vec2 delta) {
    if (_sizeDelta == delta) return;
    _sizeDelta = delta;
    Changed();
}

Vec2 RectLayout::OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
Vec2 RectLayout::OffsetMax() const { return _anchoredPosition + _sizeDelta * (Vec2{1, 1} - _pivot); }

void RectLayout::SetOffsetMin(Vec2 offset) {
    const Vec2 step = offset - OffsetMin();
    SetSizeDelta(_sizeDelta - step);
    SetAnchoredPosition(_anchoredPosition + step * (Vec2{1, 1} - _pivot));
}

void RectLayout::SetOffsetMax(Vec2 offset) {
    const Vec2 step = offset - OffsetMax();
    SetSizeDelta(_sizeDelta + step);
    SetAnchoredPosition(_anchoredPosition + step * _pivot);
}

Vec2 RectLayout::Size() const {
    return _anchorMin == _anchorMax ? _sizeDelta : _sizeDelta + ParentSize() * (_anchorMax - _anchorMin);
}

void RectLayout::SetSize(Vec2 size) { SetSizeDelta(_sizeDelta + size - Size()); }

Box RectLayout::LocalRect() const {
    const Vec2 size = Size();
    return Box::At(-(size * _pivot), size);
}

std::array<Vec2, 4> RectLayout::WorldCorners() const {
    const Box box = LocalRect();
    const Placement& world = Object().World();
    return {world * box.min, world * Vec2{box.min.x, box.max.y}, world * box.max, world * Vec2{box.max.x, box.min.y}};
}

bool RectLayout::ContainsWorld(Vec2 worldPoint) const {
    const Placement& world = Object().World();
    const bool isFlattened = world.a * world.d == world.b * world.c;  // scaled to nothing: there is no point in it
    return !isFlattened && LocalRect().Contains(world.Inverse() * worldPoint);
}

Vec2 RectLayout::ParentSize() const {
    const auto* parent = Object().Parent();
    return parent && parent->Rect() ? parent->Rect()->Size() : Vec2();
}

Vec2 RectLayout::PositionInParent() const {
    const auto* parent = Object().Parent();
    if (!parent || !parent->Rect()) return _anchoredPosition;
    const Vec2 anchor = Between(_anchorMin, _anchorMax, _pivot) - parent->Rect()->Pivot();
    return anchor * parent->Rect()->Size() + _anchoredPosition;
}

void RectLayout::Changed() { Object().MarkMoved(); }

}  // namespace engine
