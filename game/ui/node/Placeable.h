// Where an element lies: the first layer of a node. Every setter returns the node, so that settings chain.
//
// An element of the interface has a rectangle and is placed by its anchored position; any other by its local position.
// A plain picture or text (Image, Label) has the same settings on its Object() and its Rect().
#pragma once

#include "engine/scene/SceneObject.h"

namespace Taplo {

class Node;

class Placeable : public engine::Component {
public:
    bool IsActiveSelf() const { return Object().IsActiveSelf(); }
    Node& SetActive(bool active);  // as Create and Destroy, but nothing is released

    // --- Position, by the rule above ---
    engine::Vec3 GetPosition() const;
    float GetX() const { return GetPosition().x; }
    float GetY() const { return GetPosition().y; }
    float GetZ() const { return Object().LocalPosition().z; }
    Node& SetPosition(engine::Vec3 position);  // a rectangle takes no z
    Node& SetPosition(float x, float y, float z) { return SetPosition(engine::Vec3{x, y, z}); }
    Node& SetPosition(engine::Vec2 position) { return SetPosition(position.x, position.y); }
    Node& SetPosition(float x, float y) { return SetPosition(x, y, GetZ()); }
    Node& SetX(float x) { return SetPosition(x, GetY(), GetZ()); }
    Node& SetY(float y) { return SetPosition(GetX(), y, GetZ()); }
    Node& SetZ(float z) { return SetPosition(GetX(), GetY(), z); }

    // --- Turn, in degrees against the parent ---
    engine::Vec3 GetRotation() const { return Object().LocalEuler(); }
    float GetRotationX() const { return GetRotation().x; }
    float GetRotationY() const { return GetRotation().y; }
    float GetRotationZ() const { return GetRotation().z; }
    Node& SetRotation(engine::Vec3 degrees);
    Node& SetRotation(float x, float y, float z) { return SetRotation(engine::Vec3{x, y, z}); }
    Node& SetRotation(float z) { return SetRotation(0, 0, z); }
    Node& SetRotationX(float x) { return SetRotation(x, GetRotationY(), GetRotationZ()); }
    Node& SetRotationY(float y) { return SetRotation(GetRotationX(), y, GetRotationZ()); }
    Node& SetRotationZ(float z) { return SetRotation(GetRotationX(), GetRotationY(), z); }

    // --- Scale ---
    float GetScaleX() const { return Object().LocalScale().x; }
    float GetScaleY() const { return Object().LocalScale().y; }
    float GetScaleZ() const { return Object().LocalScale().z; }
    Node& SetScale(float scale) { return SetScale(scale, scale, scale); }
    Node& SetScale(float x, float y, float z);

    // --- The tree ---
    Node* GetParentNode() const;                                       // null when the parent carries no node
    Node& SetParentNode(Node* parent, bool keepWorldPosition = true);  // null: under the scene's root
    engine::SceneObject* Parent() const { return Object().Parent(); }
    Node& SetParent(engine::SceneObject* parent, bool keepWorldPosition = true);
    Node& SetAsFirstSibling();
    Node& SetAsLastSibling();
    Node& SetLayer(int layer);

    // --- The placement itself, whatever the element is ---
    engine::Vec3 LocalPosition() const { return Object().LocalPosition(); }
    Node& SetLocalPosition(engine::Vec3 position);
    engine::Vec3 LocalEulerAngles() const { return GetRotation(); }
    Node& SetLocalEulerAngles(engine::Vec3 degrees) { return SetRotation(degrees); }
    engine::Vec3 EulerAngles() const { return Object().WorldEuler(); }
    Node& SetEulerAngles(engine::Vec3 degrees);
    engine::Quat LocalRotation() const { return engine::Quat::FromEuler(GetRotation()); }
    Node& SetLocalRotation(const engine::Quat& rotation) { return SetRotation(rotation.Euler()); }
    engine::Quat Rotation() const { return engine::Quat::FromEuler(EulerAngles()); }
    Node& SetRotation(const engine::Quat& worldRotation) { return SetEulerAngles(worldRotation.Euler()); }
    Node& ResetRotation() { return SetEulerAngles({}); }
    engine::Vec3 LocalScale() const { return Object().LocalScale(); }
    Node& SetLocalScale(engine::Vec3 scale) { return SetScale(scale.x, scale.y, scale.z); }
    Node& SetLocalScale(float scale) { return SetScale(scale); }

    // --- Rectangle: zero and without effect on an element that has none ---
    engine::RectLayout* RectTransformOf() const { return Rect(); }
    engine::Vec2 AnchoredPosition() const;
    engine::Vec2 AnchorMin() const;
    engine::Vec2 AnchorMax() const;
    engine::Vec2 OffsetMin() const;
    engine::Vec2 OffsetMax() const;
    engine::Vec2 Pivot() const;
    Node& SetAnchoredPosition(engine::Vec2 position);
    Node& SetAnchorMin(engine::Vec2 anchor);
    Node& SetAnchorMax(engine::Vec2 anchor);
    Node& SetOffsetMin(engine::Vec2 offset);
    Node& SetOffsetMax(engine::Vec2 offset);
    Node& SetPivot(engine::Vec2 pivot);
    Node& RebuildLayout(bool recursive);  // at once, not only before the next picture

protected:
    Placeable() = default;  // only nodes are placeable
    Node& Self();

private:
    Node& SetOnRect(void (engine::RectLayout::*set)(engine::Vec2), engine::Vec2 value);
};

}  // namespace Taplo
