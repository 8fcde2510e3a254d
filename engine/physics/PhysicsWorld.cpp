#include "engine/physics/PhysicsWorld.h"

#include <algorithm>
#include <cmath>

#include "engine/loop/Loop.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/RectLayout.h"
#include "engine/scene/Scene.h"

namespace engine {

namespace {

constexpr float kRestSpeed = 100;  // slower hits do not bounce, so that piles come to rest
constexpr float kFriction = 0.3f;
constexpr float kAllowedDepth = 0.2f;  // units that resting bodies may sink into each other
constexpr int kMostParts = 8;          // of a step, for fast bodies

float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

template <class T>
void AddOnce(std::vector<Ref<T>>& list, T& member) {
    if (std::ranges::find(list, Ref<T>(member)) == list.end()) list.emplace_back(member);
}

template <class T>
void DropAbsent(std::vector<Ref<T>>& list) {
    std::erase_if(list, [](auto& member) { return !member || !member->IsActive(); });
}

void Tell(const std::vector<Callback<void(RigidBody&)>>& listeners, RigidBody& body) {
    for (std::size_t i = 0; i < listeners.size(); ++i)
        if (const auto listener = listeners[i]; listener && body.IsActive()) listener(body);
}

}  // namespace

PhysicsWorld& PhysicsWorld::Get() {
    static Ref<PhysicsWorld> world;
    if (!world) {
        SceneObject& object = SceneObject::Create("Physics");
        object.SurviveSceneLoads();
        world = object.Add<PhysicsWorld>();
    }
    return *world;
}

void PhysicsWorld::Join(RigidBody& body) { AddOnce(_bodies, body); }
void PhysicsWorld::Join(Collider& collider) { AddOnce(_colliders, collider); }

void PhysicsWorld::FixedUpdate() {
    Gather();
    // Fast bodies go in several parts, so that they do not pass through what is thinner than their way.
    float ways = 1;
    for (auto& ball : _balls)
        if (ball.isSolid && ball.radius > 0)
            ways = std::max(ways, ball.body->velocity.Length() * Loop::kFixedStep / (ball.radius / 2));
    const int parts = int(std::ceil(std::min(ways, float(kMostParts))));
    for (int part = 0; part < parts; ++part) {
        Move(Loop::kFixedStep / float(parts));
        Collide();
    }
    for (auto& ball : _balls)
        if (ball.place != ball.start) ball.body->Object().SetWorldPosition(ball.place);
    Report();
}

void PhysicsWorld::Gather() {
    DropAbsent(_bodies);
    DropAbsent(_colliders);
    _balls.clear();
    _walls.clear();
    for (auto& body : _bodies) _balls.push_back(BallOf(*body));
    for (auto& collider : _colliders) {
        if (collider->isTrigger) continue;
        const auto* body = collider->Get<RigidBody>();
        if (!body || body->isKinematic || !body->IsActive()) _walls.push_back(ShapeOf(*collider));
    }
}

PhysicsWorld::Shape PhysicsWorld::ShapeOf(const Collider& collider) {
    const Placement& world = collider.Object().World();
    const RectLayout* rect = collider.Rect();
    const Vec2 scale{Vec2{world.a, world.b}.Length(), Vec2{world.c, world.d}.Length()};
    const Vec2 size = collider.size == Vec2() && rect ? rect->Size() : collider.size;
    const Vec2 middle = (rect ? rect->LocalRect().Center() : Vec2()) + collider.offset;
    const Vec2 axisX = scale.x > 0 ? Vec2{world.a, world.b} / scale.x : Vec2{1, 0};
    const Vec2 axisY = scale.y > 0 ? Vec2{world.c, world.d} / scale.y : Vec2{0, 1};
    return {world * middle, axisX, axisY, size * scale * 0.5f, collider.bounce, collider.shape == ColliderShape::Circle};
}

PhysicsWorld::Ball PhysicsWorld::BallOf(RigidBody& body) {
    const Vec3 place = body.Object().WorldPosition();
    const bool isPushed = !body.isKinematic && body.mass > 0;
    Ball ball{&body, place, place, {}, 0, 0, isPushed ? 1 / body.mass : 0, false};
    for (auto& component : body.Object().Components()) {
        const auto* collider = dynamic_cast<const Collider*>(component.get());
        if (!collider || !collider->IsActive() || collider->isTrigger) continue;
        const Shape shape = ShapeOf(*collider);
        ball.toMiddle = shape.middle - place.XY();
        ball.radius = shape.Radius();
        ball.bounce = shape.bounce;
        ball.isSolid = isPushed;
        break;
    }
    return ball;
}

void PhysicsWorld::Move(float seconds) {
    for (auto& ball : _balls) {
        RigidBody& body = *ball.body;
        if (body.isKinematic) continue;
        if (body.usesGravity) body.velocity.y -= RigidBody::kGravity * seconds;
        ball.place += body.velocity * seconds;
        if (body.angularVelocity != Vec3())
            body.Object().SetLocalEuler(body.Object().LocalEuler() + body.angularVelocity * seconds);
    }
}

void PhysicsWorld::Collide() {
    constexpr int kRounds = 4;  // pushing two apart may push one of them into a third
    for (int round = 0; round < kRounds; ++round) {
        for (std::size_t i = 0; i < _balls.size(); ++i) {
            Ball& ball = _balls[i];
            if (!ball.isSolid) continue;
            for (std::size_t j = i + 1; j < _balls.size(); ++j) {
                Ball& other = _balls[j];
                if (!other.isSolid) continue;
                const Vec2 way = ball.Middle() - other.Middle();
                const float reach = ball.radius + other.radius, distance = way.Length();
                if (distance >= reach) continue;
                const Vec2 normal = distance > 0 ? way / distance : Vec2{0, 1};
                Bounce(ball, &other, {normal, reach - distance}, std::max(ball.bounce, other.bounce));
            }
            for (auto& wall : _walls)
                if (const Contact contact = Meet(ball, wall); contact.depth > 0)
                    Bounce(ball, nullptr, contact, std::max(ball.bounce, wall.bounce));
        }
    }
}

PhysicsWorld::Contact PhysicsWorld::Meet(const Ball& ball, const Shape& other) {
    const Vec2 way = ball.Middle() - other.middle;
    if (other.isRound) {
        const float distance = way.Length();
        return {distance > 0 ? way / distance : Vec2{0, 1}, ball.radius + other.Radius() - distance};
    }
    const Vec2 local{Dot(way, other.axisX), Dot(way, other.axisY)};
    const Vec2 nearest{std::clamp(local.x, -other.half.x, other.half.x), std::clamp(local.y, -other.half.y, other.half.y)};
    const Vec2 out = local - nearest;
    if (const float distance = out.Length(); distance > 0)
        return {(other.axisX * out.x + other.axisY * out.y) / distance, ball.radius - distance};
    // Its middle is inside: out by the nearest side.
    const Vec2 left{other.half.x - std::abs(local.x), other.half.y - std::abs(local.y)};
    if (left.x < left.y) return {other.axisX * std::copysign(1.0f, local.x), ball.radius + left.x};
    return {other.axisY * std::copysign(1.0f, local.y), ball.radius + left.y};
}

// Pushes the two apart and changes their speed and spin as balls with a little friction do.
void PhysicsWorld::Bounce(Ball& ball, Ball* other, const Contact& contact, float bounce) {
    const Vec2 normal = contact.normal, along{-normal.y, normal.x};
    const float lightness = ball.lightness + (other ? other->lightness : 0);
    const Vec2 push = normal * (std::max(contact.depth - kAllowedDepth, 0.0f) / lightness);
    ball.place += push * ball.lightness;
    if (other) other->place -= push * other->lightness;

    Vec2 speed = ball.body->velocity.XY() - along * (Radians(ball.body->angularVelocity.z) * ball.radius);
    if (other) speed -= other->body->velocity.XY() + along * (Radians(other->body->angularVelocity.z) * other->radius);
    const float approach = -Dot(speed, normal);
    if (approach <= 0) return;

    const float hit = (1 + (approach > kRestSpeed ? bounce : 0)) * approach / lightness;
    const float rub = std::clamp(-Dot(speed, along) / (3 * lightness), -kFriction * hit, kFriction * hit);
    const auto give = [&](Ball& to, float sign) {
        to.body->velocity += (normal * hit + along * rub) * (sign * to.lightness);
        if (to.radius > 0) to.body->angularVelocity.z -= Degrees(2 * rub * to.lightness / to.radius);
    };
    give(ball, 1);
    if (other) give(*other, -1);
}

// Listeners may switch off and destroy whatever they like.
void PhysicsWorld::Report() {
    for (std::size_t i = 0; i < _colliders.size(); ++i) {
        const Ref<Collider> area = _colliders[i];
        if (!area || !area->isTrigger || !area->IsActive()) continue;
        const Shape shape = ShapeOf(*area);
        DropAbsent(area->_inside);
        for (auto& ball : _balls) {
            if (!ball.body->IsActive() || &ball.body->Object() == &area->Object()) continue;
            const auto entry = std::ranges::find(area->_inside, Ref<RigidBody>(ball.body));
            const bool wasInside = entry != area->_inside.end();
            if (Meet(ball, shape).depth <= 0) {
                if (wasInside) area->_inside.erase(entry);
                continue;
            }
            if (!wasInside) {
                area->_inside.emplace_back(ball.body);
                Tell(area->onEnter, *ball.body);
            }
            Tell(area->onStay, *ball.body);
        }
    }
}

}  // namespace engine
