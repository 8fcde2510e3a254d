#include "game/ui/node/Placeable.h"

#include "engine/scene/RectLayout.h"
#include "engine/ui/LayoutGroup.h"
#include "game/ui/node/Node.h"

namespace Taplo {

using engine::RectLayout;
using engine::Vec2;
using engine::Vec3;

Node& Placeable::Self() { return static_cast<Node&>(*this); }

Node& Placeable::SetActive(bool active) {
    if (active) return Self().Create();
    Self().Destroy(false);
    return Self();
}

// --- Position, turn, scale ---

Vec3 Placeable::GetPosition() const { return Rect() ? Vec3(Rect()->AnchoredPosition()) : Object().LocalPosition(); }

Node& Placeable::SetPosition(Vec3 position) {
    if (Rect())
        Rect()->SetAnchoredPosition(position.XY());
    else
        Object().SetLocalPosition(position);
    return Self();
}

Node& Placeable::SetRotation(Vec3 degrees) {
    Object().SetLocalEuler(degrees);
    return Self();
}

Node& Placeable::SetScale(float x, float y, float z) {
    Object().SetLocalScale({x, y, z});
    return Self();
}

Node& Placeable::SetLocalPosition(Vec3 position) {
    Object().SetLocalPosition(position);
    return Self();
}

Node& Placeable::SetEulerAngles(Vec3 degrees) {
    Object().SetWorldEuler(degrees);
    return Self();
}

// --- The tree ---

Node* Placeable::GetParentNode() const { return Parent() ? Parent()->Get<Node>() : nullptr; }

Node& Placeable::SetParentNode(Node* parent, bool keepWorldPosition) {
    return SetParent(parent ? &parent->Object() : nullptr, keepWorldPosition);
}

Node& Placeable::SetParent(engine::SceneObject* parent, bool keepWorldPosition) {
    Object().SetParent(parent, keepWorldPosition);
    return Self();
}

Node& Placeable::SetAsFirstSibling() {
    Object().SetAsFirstSibling();
    return Self();
}

Node& Placeable::SetAsLastSibling() {
    Object().SetAsLastSibling();
    return Self();
}

Node& Placeable::SetLayer(int layer) {
    Object().layer = layer;
    return Self();
}

// --- Rectangle ---

Vec2 Placeable::AnchoredPosition() const { return Rect() ? Rect()->AnchoredPosition() : Vec2(); }
Vec2 Placeable::AnchorMin() const { return Rect() ? Rect()->AnchorMin() : Vec2(); }
Vec2 Placeable::AnchorMax() const { return Rect() ? Rect()->AnchorMax() : Vec2(); }
Vec2 Placeable::OffsetMin() const { return Rect() ? Rect()->OffsetMin() : Vec2(); }
Vec2 Placeable::OffsetMax() const { return Rect() ? Rect()->OffsetMax() : Vec2(); }
Vec2 Placeable::Pivot() const { return Rect() ? Rect()->Pivot() : Vec2(); }

Node& Placeable::SetOnRect(void (RectLayout::*set)(Vec2), Vec2 value) {
    if (Rect()) (Rect()->*set)(value);
    return Self();
}

Node& Placeable::SetAnchoredPosition(Vec2 position) { return SetOnRect(&RectLayout::SetAnchoredPosition, position); }
Node& Placeable::SetAnchorMin(Vec2 anchor) { return SetOnRect(&RectLayout::SetAnchorMin, anchor); }
Node& Placeable::SetAnchorMax(Vec2 anchor) { return SetOnRect(&RectLayout::SetAnchorMax, anchor); }
Node& Placeable::SetOffsetMin(Vec2 offset) { return SetOnRect(&RectLayout::SetOffsetMin, offset); }
Node& Placeable::SetOffsetMax(Vec2 offset) { return SetOnRect(&RectLayout::SetOffsetMax, offset); }
Node& Placeable::SetPivot(Vec2 pivot) { return SetOnRect(&RectLayout::SetPivot, pivot); }

Node& Placeable::RebuildLayout(bool recursive) {
    engine::RebuildLayout(Object(), recursive);
    return Self();
}

}  // namespace Taplo
