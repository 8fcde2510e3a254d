// Moves all bodies and lets them bounce. The first body or collider makes it; meant for a few dozen of them.
#pragma once

#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Collider;
class RigidBody;

class PhysicsWorld : public Component {
public:
    static PhysicsWorld& Get();
    void Join(RigidBody& body);
    void Join(Collider& collider);

    void FixedUpdate() override;

private:
    // A collider as it stands in the world.
    struct Shape {
        Vec2 middle, axisX, axisY, half;  // axes of length 1
        float bounce;
        bool isRound;
        float Radius() const { return std::min(half.x, half.y); }
    };
    struct Ball {
        RigidBody* body;
        Vec3 start, place;
        Vec2 toMiddle;
        float radius, bounce;
        float lightness;  // one over the mass; 0 for what cannot be pushed
        bool isSolid;
        Vec2 Middle() const { return place.XY() + toMiddle; }
    };
    struct Contact {
        Vec2 normal;  // from the other to the ball
        float depth;  // above 0 when they meet
    };
    static Shape ShapeOf(const Collider& collider);
    static Ball BallOf(RigidBody& body);
    static Contact Meet(const Ball& ball, const Shape& other);
    static void Bounce(Ball& ball, Ball* other, const Contact& contact, float bounce);

    void Gather();
    void Move(float seconds);
    void Collide();
    void Report();

    std::vector<Ref<RigidBody>> _bodies;
    std::vector<Ref<Collider>> _colliders;
    std::vector<Ball> _balls;  // of the current step
    std::vector<Shape> _walls;
};

}  // namespace engine
