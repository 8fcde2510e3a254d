// Guards the small physics: bodies come to rest on each other, and areas tell who is inside.
#include <gtest/gtest.h>

#include "engine/loop/Loop.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

class PhysicsTest : public testing::Test {
protected:
    void Step(int times = 1) {
        for (int i = 0; i < times; ++i) {
            scene.StartNew();
            scene.FixedUpdate();
            scene.DestroyDoomed();
        }
    }
    Collider& Place(Vec2 place, ColliderShape shape, Vec2 size, float turn = 0) {
        SceneObject& object = SceneObject::Create("thing");
        object.SetLocalPosition(place);
        object.SetLocalEuler({0, 0, turn});
        Collider& collider = object.Add<Collider>();
        collider.shape = shape;
        collider.size = size;
        return collider;
    }
    RigidBody& Ball(Vec2 place, float diameter = 40) {
        return Place(place, ColliderShape::Circle, {diameter, diameter}).Object().Add<RigidBody>();
    }
    Scene scene;
};

struct Counter : Component {
    int entered = 0, stayed = 0;
    void Enter(RigidBody& body) {
        ++entered;
        if (body.Object().tag == "leaves") body.Object().SetActive(false);
    }
    void Stay(RigidBody&) { ++stayed; }
};

}  // namespace

TEST_F(PhysicsTest, FallsByGravityUnlessToldOtherwise) {
    RigidBody& falls = SceneObject::Create("falls").Add<RigidBody>();
    RigidBody& floats = SceneObject::Create("floats").Add<RigidBody>();
    RigidBody& fixed = SceneObject::Create("fixed").Add<RigidBody>();
    floats.usesGravity = false;
    floats.velocity = {100, 0, 50};
    floats.angularVelocity = {0, 0, 90};
    fixed.isKinematic = true;
    fixed.AddImpulse({100, 0});
    Step(50);
    EXPECT_NEAR(falls.Object().WorldPosition().y, -1020, 1);
    EXPECT_NEAR(floats.Object().WorldPosition().x, 100, 0.1f);
    EXPECT_NEAR(floats.Object().WorldPosition().z, 50, 0.1f);
    EXPECT_NEAR(floats.Object().LocalEuler().z, 90, 0.1f);
    EXPECT_EQ(fixed.Object().WorldPosition(), Vec3());
}

TEST_F(PhysicsTest, ExplosionsPushAwayAndFadeWithDistance) {
    RigidBody& near = SceneObject::Create("near").Add<RigidBody>();
    RigidBody& far = SceneObject::Create("far").Add<RigidBody>();
    near.Object().SetLocalPosition({10, 0});
    far.Object().SetLocalPosition({0, -80});
    for (auto* body : {&near, &far}) body->AddExplosionForce(1000, {}, 100);
    EXPECT_NEAR(near.velocity.x, 900, 0.1f);
    EXPECT_NEAR(far.velocity.y, -200, 0.1f);
    far.AddExplosionForce(1000, {500, -80}, 100);
    EXPECT_NEAR(far.velocity.x, 0, 0.1f);
}

// A funnel of turned walls with thirty balls: none may leave, and all must come to rest.
TEST_F(PhysicsTest, AMachineFullOfBallsComesToRest) {
    Place({0, -250}, ColliderShape::Box, {600, 100});
    Place({-300, 0}, ColliderShape::Box, {100, 1200}, 10);
    Place({300, 0}, ColliderShape::Box, {100, 1200}, -10);
    std::vector<RigidBody*> balls;
    for (int i = 0; i < 30; ++i) balls.push_back(&Ball({float(i % 5) * 45 - 90 + float(i), float(i / 5) * 50.0f}));
    Step(10);
    for (auto* ball : balls) ball->AddImpulse({2500, 500});
    Step(600);
    for (auto* ball : balls) {
        const Vec3 place = ball->Object().WorldPosition();
        EXPECT_LT(std::abs(place.x), 300);
        EXPECT_GT(place.y, -185);
        EXPECT_LT(ball->velocity.Length(), 60);
        for (auto* other : balls)
            if (other != ball) EXPECT_GT((other->Object().WorldPosition() - place).Length(), 36);
    }
}

TEST_F(PhysicsTest, BouncesOffWithPartOfItsSpeed) {
    Place({0, -50}, ColliderShape::Box, {500, 100}).bounce = 0.5f;
    RigidBody& ball = Ball({0, 20});
    ball.usesGravity = false;
    ball.velocity = {0, -400};
    ball.Get<Collider>()->bounce = 0;
    Step(2);
    EXPECT_NEAR(ball.velocity.y, 200, 1);
    EXPECT_EQ(ball.velocity.x, 0);
}

TEST_F(PhysicsTest, AreasTellWhoComesInAndStays) {
    Collider& area = Place({0, 0}, ColliderShape::Box, {100, 100}, 45);
    area.isTrigger = true;
    Counter& counter = area.Object().Add<Counter>();
    area.onEnter.push_back(Bind<&Counter::Enter>(&counter));
    area.onStay.push_back(Bind<&Counter::Stay>(&counter));
    RigidBody& ball = Ball({150, 0});
    ball.usesGravity = false;
    Step(3);
    EXPECT_EQ(counter.entered, 0);
    ball.Object().SetLocalPosition({0, 0});
    Step(3);
    EXPECT_EQ(counter.entered, 1);
    EXPECT_EQ(counter.stayed, 3);
    ball.Object().SetLocalPosition({150, 0});
    Step();
    ball.Object().tag = "leaves";
    ball.Object().SetLocalPosition({0, 0});
    Step(3);
    EXPECT_EQ(counter.entered, 2);
    EXPECT_EQ(counter.stayed, 3) << "whoever is switched off on entering does not stay";
}
