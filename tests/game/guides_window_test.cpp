// Guards that a guide's window lies over what it shows, in either shape, and lets no finger reach anything else.
#include "game/guides/GuideController.h"
#include "game/guides/GuideMask.h"
#include "tests/engine/UiStage.h"

namespace Taplo {

using engine::Vec2;

class GuideTest : public engine::UiStage {
protected:
    GuideTest() {
        veil.Add<GuideMask>();
        guide = &veil.Add<GuideController>();
        Steps(0.1f);
    }
    bool Reaches(const engine::SceneObject& thing, Vec2 beside = {}) {
        const Vec2 at = thing.WorldPosition().XY() + beside;
        return input.TouchedAt(Pixel(at.x, at.y)) == &thing;
    }
    void ExpectWindow(const engine::SceneObject& thing, Vec2 size) {
        EXPECT_LT((veil.WorldPosition() - thing.WorldPosition()).Length(), 0.01f);
        EXPECT_LT((veil.Rect()->Size() - size).Length(), 0.01f) << veil.Rect()->Size().x << " x " << veil.Rect()->Size().y;
    }

    engine::SceneObject& canvas = MakeRect("canvas", {}, {1080, 1920});
    engine::SceneObject& wide = MakeTouchable("wide", {-200, 400}, {400, 300}, &canvas);
    engine::SceneObject& small = MakeTouchable("small", {300, -700}, {60, 80}, &canvas);
    engine::SceneObject& veil = MakeRect("veil", {}, {100, 100}, &canvas);
    GuideController* guide;
};

TEST_F(GuideTest, FingersReachOnlyWhatItShows) {
    EXPECT_FALSE(Reaches(wide) || Reaches(small)) << "it shows nothing yet";
    for (const GuideShape shape : {GuideShape::Circle, GuideShape::Rect, GuideShape::Circle}) {
        guide->Guide(wide, shape);
        EXPECT_TRUE(Reaches(wide) && Reaches(wide, {190, 140}));
        EXPECT_FALSE(Reaches(small));
        EXPECT_EQ(input.TouchedAt(Pixel(-200, 400 + 160)), &veil) << "in a round window, but beside the thing";
        guide->Guide(small, shape);
        EXPECT_TRUE(Reaches(small));
        EXPECT_FALSE(Reaches(wide));
    }
    small.Destroy();
    Steps(0.1f);
    EXPECT_FALSE(guide->HasTarget());
    EXPECT_FALSE(Reaches(wide));
}

TEST_F(GuideTest, TheWindowClosesInAndThenSlides) {
    guide->Guide(wide, GuideShape::Circle);
    ExpectWindow(wide, {500, 500});  // its corners touch the edge
    guide->Guide(wide, GuideShape::Rect, 2, 0.5f);
    ExpectWindow(wide, {800, 600});
    Steps(0.2f);
    EXPECT_LT(veil.Rect()->Size().x, 800);
    EXPECT_GT(veil.Rect()->Size().x, 400);
    Steps(0.4f);
    ExpectWindow(wide, {400, 300});

    guide->Guide(small, GuideShape::Rect, 2, 0.5f);
    ExpectWindow(wide, {400, 300});
    clock.timeScale = 0;
    Steps(1);
    ExpectWindow(wide, {400, 300});
    clock.timeScale = 1;
    Steps(0.6f);
    ExpectWindow(small, {60, 80});
    guide->Guide(wide, GuideShape::Rect, 2, 0);
    ExpectWindow(wide, {400, 300});
}

}  // namespace Taplo
