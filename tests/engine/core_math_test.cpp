// Guards rotations and placements, whose signs and orders are easily wrong without looking wrong at once.
#include <gtest/gtest.h>

#include "engine/core/Math.h"

using namespace engine;

namespace {

void ExpectNear(Vec3 actual, Vec3 expected, const char* what = "") {
    constexpr float kClose = 1e-4f;
    EXPECT_NEAR(actual.x, expected.x, kClose) << what;
    EXPECT_NEAR(actual.y, expected.y, kClose) << what;
    EXPECT_NEAR(actual.z, expected.z, kClose) << what;
}

}  // namespace

TEST(Quat, TurnsAboutEachAxis) {
    ExpectNear(Quat::FromEuler({0, 0, 90}) * Vec3(1, 0, 0), {0, 1, 0}, "z: against the clock");
    ExpectNear(Quat::FromEuler({90, 0, 0}) * Vec3(0, 1, 0), {0, 0, 1}, "x");
    ExpectNear(Quat::FromEuler({0, 90, 0}) * Vec3(0, 0, 1), {1, 0, 0}, "y");
    // z first, then x, then y
    ExpectNear(Quat::FromEuler({90, 90, 90}) * Vec3(1, 0, 0), {1, 0, 0}, "all three");
}

TEST(Quat, GivesBackItsAngles) {
    for (Vec3 angles : {Vec3(0, 0, 45), {30, -60, 100}, {-80, 170, -20}, {10, 0, 0}, {90, 40, 0}, {-90, 40, 0}, {90, 40, 30}}) {
        const Quat turn = Quat::FromEuler(angles), again = Quat::FromEuler(turn.Euler());
        for (Vec3 axis : {Vec3(1, 0, 0), {0, 1, 0}, {0, 0, 1}}) ExpectNear(again * axis, turn * axis);
        ExpectNear(turn.Inverse() * (turn * Vec3(1, 2, 3)), {1, 2, 3});
    }
}

TEST(Quat, LooksAlongADirection) {
    for (Vec3 forward : {Vec3(0, 0, 2), {1, 0, 0}, {0, 0, -1}, {-3, 1, 2}, {0, 1, 0}, {0, -1, 0}}) {
        const Quat turn = Quat::LookAt(forward);
        ExpectNear(turn * Vec3(0, 0, 1), forward * (1 / forward.Length()));
        EXPECT_GE((turn * Vec3(0, 1, 0)).y, -1e-4f);
        EXPECT_NEAR((turn * Vec3(1, 0, 0)).y, 0, 1e-4f);  // not tilted
    }
    ExpectNear(Quat::LookAt({}) * Vec3(1, 2, 3), {1, 2, 3});
}

TEST(Quat, BlendsTheShortWay) {
    const Quat a = Quat::FromEuler({0, 0, 10}), b = Quat::FromEuler({0, 0, 50});
    EXPECT_NEAR(Quat::BlendNormalised(a, b, 0.5f).Euler().z, 30, 1e-3f);
    EXPECT_NEAR(Quat::BlendNormalised(a, {-b.x, -b.y, -b.z, -b.w}, 0.5f).Euler().z, 30, 1e-3f);
}

TEST(Placement, PlacesTurnsAndScales) {
    const Placement parent = Placement::Of({100, 50}, {0, 0, 90}, {2, 2});
    EXPECT_NEAR((parent * Vec2(10, 0)).y, 70, 1e-3f);
    const Placement child = parent * Placement::Of({10, 0}, {0, 60, 0}, {1, 1});
    const Vec2 corner = child * Vec2(4, 0);  // foreshortened to half
    EXPECT_NEAR(corner.x, 100, 1e-3f);
    EXPECT_NEAR(corner.y, 74, 1e-3f);
    const Vec2 back = child.Inverse() * corner;
    EXPECT_NEAR(back.x, 4, 1e-3f);
    EXPECT_NEAR(back.y, 0, 1e-3f);
    EXPECT_EQ(Placement::Of({1, 2}, {}, {0, 1}).Inverse() * Vec2(3, 4), Vec2(3, 4));  // flat: nothing to turn back
}

TEST(Mat4, ProjectsACornerOfTheView) {
    const Mat4 view = Mat4::Orthographic(0, 200, 0, 100, -1, 1) * Mat4::Translation({10, 0, 0});
    EXPECT_EQ(view * (Vec4{190, 100, 0, 1}), (Vec4{1, 1, 0, 1}));
    EXPECT_EQ(view * (Vec4{-10, 0, 0, 1}), (Vec4{-1, -1, 0, 1}));
}
