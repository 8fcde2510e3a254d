// The shape by which bodies meet each other, in the plane of the screen.
#pragma once

#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class RigidBody;

enum class ColliderShape { Circle, Box };

// On an object with a body it moves with that; alone it is a wall or, as a trigger, an area that reports bodies.
// Bodies are always round: of a box, the circle within it counts.
class Collider : public Component {
public:
    ColliderShape shape = ColliderShape::Circle;
    Vec2 offset;             // of its middle, from the object's place
    Vec2 size;               // a circle's diameter is the smaller one; zero stands for the object's rectangle
    float bounce = 0.4f;     // part of the speed that is left after a hit
    bool isTrigger = false;  // lets everything through and reports it

    // Of a trigger: once when a body comes in, and in every fixed step while it is inside.
    // What a body is, tells the tag of its object.
    std::vector<Callback<void(RigidBody&)>> onEnter, onStay;

    void Enabled() override;

private:
    friend class PhysicsWorld;
    std::vector<Ref<RigidBody>> _inside;
};

}  // namespace engine
