// The shape by which bodies meet each other, in the plane of the screen.
#pragma once

#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Math.h"
#include "engine/scene/Component.h"

class b2Body;

namespace engine {

class RigidBody;

enum class ColliderShape { Circle, Box, Hollow };

// On an object with a body it moves with that; alone it is a wall or, as a trigger, an area that reports bodies.
// What it is like is read in the first step after it has become active; isTrigger may change later, too.
class Collider : public Component {
public:
    ColliderShape shape = ColliderShape::Circle;
    Vec2 offset;               // of its middle, from the object's place
    Vec2 size;                 // a circle's diameter is the smaller one; zero stands for the object's rectangle
    std::vector<Vec2> points;  // of a hollow one: the corners of the line that nobody inside gets through
    float bounce = 0.4f;       // part of the speed that is left after a hit
    float friction = 0.3f;
    bool isTrigger = false;  // lets everything through and reports it

    // Of a trigger: once when a body comes in, and in every fixed step while it is inside.
    // What a body is, tells the tag of its object.
    std::vector<Callback<void(RigidBody&)>> onEnter, onStay;

    void Enabled() override;
    void Disabled() override;

private:
    friend class PhysicsWorld;
    void AddTo(b2Body& solid, const Placement& toSolid) const;  // in metres
};

}  // namespace engine
