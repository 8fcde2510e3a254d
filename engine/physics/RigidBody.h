// Lets an object fall, fly, roll and bounce by itself, in the PhysicsWorld above it. Without one it stands still.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class RigidBody : public Component {
public:
    Vec3 velocity;         // units a second, as seen from the world's element; z moves nothing
    Vec3 angularVelocity;  // degrees a second, about z
    float mass = 1;        // is read when the body becomes active
    bool usesGravity = true;
    bool isKinematic = false;  // stays where code puts it; others bounce off it

    void AddImpulse(Vec3 impulse);  // changes the velocity at once, by the impulse over the mass
    // An impulse away from the position, full there and nothing at the radius. A radius of 0 reaches everything in full.
    void AddExplosionForce(float strength, Vec3 position, float radius);

    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
