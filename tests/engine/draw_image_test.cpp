// Guards how pictures fill their rectangles: clear edges that the atlas left out, nine-patch, tiles, and all ways of filling.
#include "engine/draw/SpriteRenderer.h"
#include "tests/engine/DrawStage.h"

namespace engine {
namespace {

using ImageTest = DrawStage;

// Red corners of 10 units around a white cross.
Color PanelColor(int x, int y) {
    auto isEdge = [](int at) { return at < 10 || at >= 30; };
    return isEdge(x) && isEdge(y) ? Color::Hex(0xff0000) : Color{};
}

TEST_F(ImageTest, SlicedPicturesKeepTheirCorners) {
    auto panel = MakeSprite(40, 40, PanelColor);
    panel->border = {10, 10, 10, 10};
    MakeImage({0, 40}, {180, 60}).sprite = panel;
    MakeImage({0, -50}, {100, 10}).sprite = panel;  // too low: the corners shrink to half, and stay square
    Draw();
    EXPECT_EQ(At(-85, 65), kRed);
    EXPECT_EQ(At(-75, 65), kWhite) << "the corner did not stretch";
    EXPECT_EQ(At(-85, 57), kWhite);
    EXPECT_EQ(At(85, 15), kRed);
    EXPECT_EQ(At(0, 40), kWhite);
    EXPECT_EQ(At(-47, -47), kRed);
    EXPECT_EQ(At(-43, -47), kWhite);
}

TEST_F(ImageTest, ClearEdgesThatTheAtlasLeftOutStayClear) {
    auto icon = MakeSprite(20, 20, [](int, int) { return Color::Hex(0x00ff00); });
    icon->size = {40, 40};
    icon->trim = {15, 5, 5, 15};
    MakeImage({-50, 0}, {80, 80}).sprite = icon;  // twice its size
    auto& renderer = SceneObject::Create("sprite").Add<SpriteRenderer>();
    renderer.Object().SetLocalPosition({50, 0});
    renderer.SetSprite(icon);
    renderer.isFlippedX = true;
    Draw();
    // 30 units left out at the left and above, 10 at the right and below.
    for (Vec2 inside : {Vec2{-59, 9}, {-21, 9}, {-59, -29}, {-21, -29}}) EXPECT_EQ(At(inside.x, inside.y), kGreen);
    for (Vec2 outside : {Vec2{-61, 0}, {-19, 0}, {-40, 11}, {-40, -31}}) EXPECT_EQ(At(outside.x, outside.y), kBlack);
    for (Vec2 inside : {Vec2{36, 4}, {54, 4}, {36, -14}}) EXPECT_EQ(At(inside.x, inside.y), kGreen);
    for (Vec2 outside : {Vec2{34, 0}, {56, 0}, {45, 6}}) EXPECT_EQ(At(outside.x, outside.y), kBlack);
}

TEST_F(ImageTest, TilesRepeatFromTheBottomLeftAndEndAtTheRectangle) {
    auto dot = MakeSprite(20, 20, [](int x, int y) { return x < 10 && y >= 10 ? Color::Hex(0xff0000) : Color{}; });
    auto& image = MakeImage({0, 0}, {50, 50});
    image.sprite = dot;
    image.kind = ImageKind::Tiled;
    Draw();
    for (Vec2 corner : {Vec2{-25, -25}, {-5, -5}, {15, 15}, {15, -25}}) {
        EXPECT_EQ(At(corner.x + 5, corner.y + 5), kRed);
        if (corner.x < 15) EXPECT_EQ(At(corner.x + 15, corner.y + 5), kWhite);
    }
    EXPECT_EQ(At(26, 0), kBlack);
    EXPECT_EQ(At(0, 26), kBlack);
}

TEST_F(ImageTest, LandscapesGoOnInTheirMirrorImage) {
    auto& image = MakeImage({0, 0}, {110, 50});
    image.sprite = MakeSprite(40, 20, [](int x, int) { return x < 20 ? Color::Hex(0xff0000) : Color{}; });
    image.kind = ImageKind::Mirrored;
    Draw();
    for (float red : {-35.0f, -5.0f, 45.0f}) EXPECT_EQ(At(red, 20), kRed) << red;
    for (float white : {-45.0f, 5.0f, 35.0f}) EXPECT_EQ(At(white, 20), kWhite) << white;
}

TEST_F(ImageTest, FillsInEveryDirection) {
    struct Case {
        FillMethod method;
        float amount;
        std::vector<Vec2> filled, empty;
    };
    const Vec2 topRight{30, 40}, right{40, 5}, bottomRight{30, -40}, bottomLeft{-30, -40}, topLeft{-30, 40};
    const std::vector<Case> cases{
        {FillMethod::Right, 0.25f, {{-49, 0}, {-26, 0}}, {{-24, 0}}},
        {FillMethod::Left, 0.25f, {{49, 0}, {26, 0}}, {{24, 0}}},
        {FillMethod::Up, 0.25f, {{0, -49}, {0, -26}}, {{0, -24}}},
        {FillMethod::Down, 0.25f, {{0, 49}, {0, 26}}, {{0, 24}}},
        {FillMethod::Clockwise, 0.2f, {topRight}, {right, bottomRight, bottomLeft, topLeft}},
        {FillMethod::Clockwise, 0.7f, {topRight, right, bottomRight, bottomLeft}, {topLeft}},
        {FillMethod::Anticlockwise, 0.2f, {topLeft}, {topRight, right, bottomRight, bottomLeft}},
        {FillMethod::Anticlockwise, 0.7f, {topLeft, bottomLeft, bottomRight}, {topRight, right}},
        {FillMethod::Clockwise, 0, {}, {topRight, topLeft, bottomLeft}},
        {FillMethod::Clockwise, 1, {topRight, topLeft, bottomLeft}, {}},
    };
    auto panel = MakeSprite(40, 40, [](int, int) { return Color{}; });
    panel->border = {10, 10, 10, 10};  // a bar with round ends is sliced and filled
    auto& image = MakeImage({}, {100, 100});
    image.kind = ImageKind::Filled;
    for (const Case& one : cases)
        for (const SpritePtr& sprite : {SpritePtr(panel), SpritePtr()}) {
            SCOPED_TRACE(testing::Message() << "method " << int(one.method) << ", amount " << one.amount);
            image.sprite = sprite;
            image.fillMethod = one.method;
            image.fillAmount = one.amount;
            Draw();
            for (Vec2 at : one.filled) EXPECT_EQ(At(at.x, at.y), kWhite) << at.x << ' ' << at.y;
            for (Vec2 at : one.empty) EXPECT_EQ(At(at.x, at.y), kBlack) << at.x << ' ' << at.y;
        }
}

TEST_F(ImageTest, KeepsAspectAndShowsTheGreyTwin) {
    auto wide = MakeSprite(40, 20, [](int, int) { return Color::Hex(0xff0000); });
    wide->gray = MakeSprite(40, 20, [](int, int) { return Color::Hex(0x808080); });
    auto& image = MakeImage({}, {100, 100});
    image.sprite = wide;
    image.keepsAspect = true;
    Draw();
    EXPECT_EQ(At(49, 24), kRed);
    EXPECT_EQ(At(0, 26), kBlack);

    image.material = std::make_shared<Material>(Material{{}, true});
    Draw();
    EXPECT_EQ(At(0, 0), (Pixel{128, 128, 128}));
}

}  // namespace
}  // namespace engine
