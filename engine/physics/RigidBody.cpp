#include "engine/physics/RigidBody.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/ComponentType.h"

namespace engine {

static const auto type = Describe<RigidBody>("RigidBody")
                             .Field("velocity", &RigidBody::velocity)
                             .Field("angularVelocity", &RigidBody::angularVelocity)
                             .Field("mass", &RigidBody::mass)
                             .Field("gravity", &RigidBody::usesGravity)
                             .Field("kinematic", &RigidBody::isKinematic);

void RigidBody::AddImpulse(Vec3 impulse) {
    if (!isKinematic && mass > 0) velocity += impulse * (1 / mass);
}

void RigidBody::AddExplosionForce(float strength, Vec3 position, float radius) {
    const Vec3 away = Object().WorldPosition() - position;
    const float distance = away.Length();
    const float part = radius > 0 ? std::max(0.0f, 1 - distance / radius) : 1;
    const Vec3 direction = distance > 0 ? away * (1 / distance) : Vec3(0, 1);  // from its very middle everything goes up
    AddImpulse(direction * (strength * part));
}

void RigidBody::Enabled() { PhysicsWorld::Change(*this); }
void RigidBody::Disabled() { PhysicsWorld::Change(*this); }

}  // namespace engine
