// Guards the two ways in which the camera shakes: never far, never long, and always back to where it was.
#include "engine/core/Random.h"
#include "game/effects/CameraHandler.h"
#include "game/effects/ShakeCamera.h"
#include "tests/engine/DrawStage.h"

namespace Taplo {
namespace {

class CameraShakeTest : public engine::DrawStage {
protected:
    void Step(float seconds) {
        clock.Step(seconds);
        scene.StartNew();
        scene.Update();
    }
    engine::Random random{5};
    engine::Camera& camera = *engine::Camera::Main();
};

TEST_F(CameraShakeTest, TremblesForAMomentEachTimeItIsSwitchedOn) {
    const engine::Box whole = camera.viewport;
    auto& shake = camera.Object().Add<ShakeCamera>();
    for (int time = 0; time < 2; ++time) {
        shake.SetEnabled(true);
        Step(1.0f / 60);
        EXPECT_NE(camera.viewport, whole) << "at once";
        int frames = 1;
        for (; shake.IsEnabled() && frames < 1000; ++frames) {
            EXPECT_LE(std::abs(camera.viewport.min.x), 0.005f);
            EXPECT_LE(std::abs(camera.viewport.min.y), 0.005f);
            Step(1.0f / 60);
        }
        EXPECT_NEAR(frames, 30, 1);
        EXPECT_EQ(camera.viewport, whole);
    }
    shake.SetEnabled(true);
    Step(0.1f);
    shake.SetEnabled(false);
    EXPECT_EQ(camera.viewport, whole);
}

// A picture that moves must not leave a strip of nothing at its edge.
TEST_F(CameraShakeTest, ShowsWhatLiesBesideTheScreenMeanwhile) {
    MakeImage({}, {kSize + 20, kSize + 20}, engine::Color::Hex(0xff0000));
    camera.viewport = engine::Box::At({0.015f, -0.015f}, {1, 1});
    Draw();
    for (float x : {-99.5f, 99.5f})
        for (float y : {-99.5f, 99.5f}) EXPECT_EQ(At(x, y), engine::kRed) << x << ' ' << y;
}

TEST_F(CameraShakeTest, AKnockDiesAwayWhereverTheCameraStands) {
    camera.Object().SetLocalPosition({300, 70});
    auto& handler = camera.Object().Add<CameraHandler>();
    EXPECT_EQ(&The<CameraHandler>(), &handler);
    handler.shakeValue = 8;
    const auto away = [&] { return (camera.Object().WorldPosition() - engine::Vec3(300, 70)).Length(); };
    Step(1);
    EXPECT_EQ(away(), 0) << "nobody has knocked";

    handler.Knock();
    float farthest = 0, late = 0;
    for (int frame = 0; frame < 150; ++frame) {
        Step(1.0f / 60);
        farthest = std::max(farthest, away());
        if (frame > 60) late = std::max(late, away());
    }
    EXPECT_GT(farthest, 4);
    EXPECT_LT(farthest, 8 * 1.5f);
    EXPECT_LT(late, 1);
    EXPECT_EQ(away(), 0);
}

}  // namespace
}  // namespace Taplo
