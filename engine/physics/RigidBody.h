// Lets an object fall, fly and bounce by itself, once every fixed step.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class RigidBody : public Component {
public:
    static constexpr float kGravity = 2000;  // downwards, world units a second, each second

    Vec3 velocity;         // world units a second
    Vec3 angularVelocity;  // degrees a second
    float mass = 1;
    bool usesGravity = true;
    bool isKinematic = false;  // stays where code puts it; others bounce off it

    void AddImpulse(Vec3 impulse);  // changes the velocity at once, by the impulse over the mass
    // An impulse away from the position, full there and nothing at the radius. A radius of 0 reaches everything in full.
    void AddExplosionForce(float strength, Vec3 position, float radius);

    void Enabled() override;
};

}  // namespace engine
