// Guards surfaces that brushes wipe: strokes without gaps, a torn edge, and holes that stay whatever happens to the screen.
#include "engine/ui/WipeImage.h"
#include "tests/engine/DrawStage.h"

namespace engine {
namespace {

constexpr float kBrush = 20;

class WipeTest : public DrawStage {
protected:
    WipeTest() {
        image.sprite = MakeSprite(4, 4, [](int, int) { return Color::Hex(0xff0000); });
        image.paper = MakeSprite(4, 4, [](int, int) { return Color::Hex(0xffffff); });
        image.brush =
            MakeSprite(96, 96, [](int x, int y) { return Color{1, 1, 1, std::hypot(x - 47.5f, y - 47.5f) < 48 ? 1.0f : 0}; });
        image.brushSize = kBrush;
        image.edge = 3;
        image.shade.a = 0;
        image.Renew();
    }
    int CountBlack() {
        int black = 0;
        for (int x = -80; x < 80; ++x)
            for (int y = -80; y < 80; ++y) black += At(float(x) + 0.5f, float(y) + 0.5f) == kBlack;
        return black;
    }

    WipeImage& image = MakeRect("paper", {}, {160, 160}).Add<WipeImage>();
};

TEST_F(WipeTest, AStrokeHasNoGapHoweverFastTheFinger) {
    for (const float step : {0.3f, 7.0f, 33.0f, 140.0f}) {
        SCOPED_TRACE(step);
        image.Renew();
        for (float x = -70; x < 70; x += step) {
            image.Wipe({x, x / 2}, Vec2{std::min(x + step, 70.0f), std::min(x + step, 70.0f) / 2});
            if (step > 5) Draw();  // a frame between two touches
        }
        Draw();
        for (float x = -70; x <= 70; x += 0.5f) ASSERT_EQ(At(x, x / 2), kBlack) << "at " << x;
        EXPECT_EQ(At(-60, 60), kRed);
    }
}

TEST_F(WipeTest, PaperStandsOutAroundAHole) {
    image.Wipe({-40, 0}, {40, 0});
    Draw();
    EXPECT_EQ(At(0, 0), kBlack);
    EXPECT_EQ(At(-30, 8.5f), kWhite);
    EXPECT_EQ(At(-30, 13), kRed);
}

TEST_F(WipeTest, KnowsHowMuchIsOffWithoutAskingTheScreen) {
    image.edge = 0;
    EXPECT_EQ(image.WipedShare(), 0);
    float before = 0;
    for (float y = -80; y <= 80; y += 25) {
        image.Wipe({-100, y}, {100, y});  // a finger may leave the paper
        Draw();
        const float share = float(CountBlack()) / (160 * 160);
        EXPECT_NEAR(image.WipedShare(), share, 0.06f);
        EXPECT_GT(image.WipedShare(), before);
        before = image.WipedShare();
    }
    image.Wipe({-100, -5}, {100, -5});
    EXPECT_EQ(image.WipedShare(), before) << "what is off counts once";
    image.Renew();
    EXPECT_EQ(image.WipedShare(), 0);
    Draw();
    EXPECT_EQ(CountBlack(), 0);
}

TEST_F(WipeTest, HolesOutliveTheDevicesTexturesAndAnotherWindow) {
    image.Wipe({-40, 0}, {40, 0});
    Draw();
    const int holes = CountBlack();
    painter.LoseTargets();
    Draw();
    EXPECT_EQ(CountBlack(), holes);

    Camera::Main()->orthographicSize = kSize / 4;  // everything is twice as large
    Draw();
    EXPECT_EQ(At(-79, 0), kBlack);
    EXPECT_EQ(At(0, 50), kRed);
    image.Wipe({0, 0}, {0, 40});
    Camera::Main()->orthographicSize = kSize / 2;
    Draw();
    EXPECT_EQ(At(-40, 0), kBlack);
    EXPECT_EQ(At(0, 40), kBlack);
}

}  // namespace
}  // namespace engine
