// The rigid body beside a node. Without one, everything reads as zero and nothing has an effect.
#pragma once

#include "game/ui/node/Node.h"

namespace Taplo {

struct RigidbodyExt {
    static engine::Vec3 GetVelocity(const Node& node);
    static float GetVelocityX(const Node& node) { return GetVelocity(node).x; }
    static engine::Vec3 GetAngularVelocity(const Node& node);
    static void SetVelocity(Node& node, float x, float y, float z = 0);
    static void SetVelocityX(Node& node, float x);
    static void SetAngularVelocity(Node& node, float x, float y, float z);
    static void AddExplosionForce(Node& node, engine::Vec3 position, float radius, float force);
    static bool UsesGravity(const Node& node);
    static void SetPhysicsActive(Node& node, bool on);  // off: it stays where code puts it
    static void StopPhysics(Node& node) { SetPhysicsActive(node, false); }
};

}  // namespace Taplo
