// Guards what reaches the screen: batches that keep the order, clips, blends and drawing into textures.
#include <fstream>

#include "tests/engine/DrawStage.h"

namespace engine {
namespace {

class PainterTest : public DrawStage {
protected:
    void Rect(Vec2 middle, Vec2 size, Color color, Blend blend = Blend::Normal, const Texture* texture = nullptr) {
        painter.Quad(texture, Placement{} * Box::Around(middle, size), {{0, 0}, {1, 1}}, color, blend);
    }
};

TEST_F(PainterTest, JoinsBatchesOnlyWhereTheOrderStaysTheSame) {
    auto white = MakeSprite(4, 4, [](int, int) { return Color{}; });
    const Texture* picture = white->texture.get();
    Draw([&] {
        for (float x : {-60.0f, 0.0f, 60.0f}) {  // three buttons apart from each other: plain ground, a picture on it
            Rect({x, 50}, {40, 40}, Color::Hex(0xff0000));
            Rect({x, 50}, {20, 20}, Color::Hex(0x0000ff), Blend::Normal, picture);
        }
        painter.Flush();
        EXPECT_EQ(painter.Batches(), 2);

        Rect({0, -50}, {60, 60}, Color::Hex(0xff0000));
        Rect({0, -50}, {40, 40}, Color::Hex(0x0000ff), Blend::Normal, picture);
        Rect({0, -50}, {20, 20}, Color::Hex(0x00ff00));  // on the picture, so it cannot join the first
    });
    EXPECT_EQ(painter.Batches(), 5);
    for (float x : {-60.0f, 0.0f, 60.0f}) {
        EXPECT_EQ(At(x, 50), kBlue);
        EXPECT_EQ(At(x + 15, 50), kRed);
    }
    EXPECT_EQ(At(0, -50), kGreen);
    EXPECT_EQ(At(15, -50), kBlue);
    EXPECT_EQ(At(25, -50), kRed);
}

TEST_F(PainterTest, NestedClipsNarrowEachOtherAndEndWithTheirPop) {
    Draw([&] {
        painter.PushClip(Box{{-50, -50}, {10, 50}});
        painter.PushClip(Box{{-10, -50}, {50, 50}});
        Rect({0, 0}, {200, 200}, Color::Hex(0xff0000));
        painter.PopClip();
        painter.PopClip();
        Rect({0, 80}, {200, 20}, Color::Hex(0x00ff00));
    });
    EXPECT_EQ(At(0, 0), kRed);
    EXPECT_EQ(At(-9.5f, -49.5f), kRed);
    EXPECT_EQ(At(9.5f, 49.5f), kRed);
    for (Vec2 outside : {Vec2{-10.5f, 0}, {10.5f, 0}, {0, 50.5f}, {0, -50.5f}}) EXPECT_EQ(At(outside.x, outside.y), kBlack);
    EXPECT_EQ(At(-90, 80), kGreen);
}

// How a scratch card or the window of a guide is made.
TEST_F(PainterTest, ErasesFromATextureAndLaysItOverThePictureWithSoftEdges) {
    Texture cover(100, 100);
    Draw([&] {
        Rect({0, 0}, {200, 200}, Color::Hex(0x0000ff));
        painter.BeginTarget(cover, {1, 0, 0, -1, 50, 50});
        Rect({0, 0}, {100, 100}, Color::Hex(0xff0000));
        Rect({0, 25}, {20, 20}, {1, 1, 1, 1}, Blend::Erase);  // in the upper half
        Rect({0, -25}, {20, 20}, {1, 1, 1, 0.5f}, Blend::Erase);
        painter.EndTarget();
        Rect({0, 0}, {100, 100}, {}, Blend::Premultiplied, &cover);
    });
    EXPECT_EQ(At(0, 25), kBlue);
    EXPECT_EQ(At(0, -25), (Pixel{128, 0, 127}));
    EXPECT_EQ(At(0, 0), kRed);
    EXPECT_EQ(At(60, 0), kBlue);

    Draw([&] { Rect({0, 0}, {100, 100}, {1, 1, 1, 0.5f}, Blend::Premultiplied, &cover); });
    EXPECT_EQ(At(0, 0), (Pixel{128, 0, 0})) << "the texture can be drawn again, and faded as a whole";
}

TEST_F(PainterTest, ATextureThatGoesWhileItWaitsToBeDrawnIsStillDrawn) {
    Draw([&] {
        auto gone = MakeSprite(4, 4, [](int, int) { return Color::Hex(0x00ff00); });
        Rect({0, 0}, {50, 50}, {}, Blend::Normal, gone->texture.get());
    });
    EXPECT_EQ(At(0, 0), kGreen);
}

// Where the main memory serves as the graphics card's.
double TakenMegabytes() {
    std::ifstream status("/proc/self/status");
    for (std::string key; status >> key; status.ignore(1000, '\n'))
        if (double kilobytes = 0; key == "VmRSS:" && status >> kilobytes) return kilobytes / 1024;
    return 0;
}

TEST_F(PainterTest, TexturesOfEverySizeAreFreed) {
    const double before = TakenMegabytes();
    for (int i = 0; i < 200; ++i) {  // 4 MB each
        Texture texture(1024 - i, 1024 + i);
        Draw([&] { Rect({0, 0}, {200, 200}, {}, Blend::Normal, &texture); });
    }
    EXPECT_LT(TakenMegabytes(), before + 400);
}

TEST(TextureTest, OutlivesItsWindow) {
    std::unique_ptr<Texture> texture;
    {
        Window window({"test", 20, 20, false});
        Painter painter(window.Renderer());
        texture = std::make_unique<Texture>(8, 8);
    }
    Window window({"test", 20, 20, false});
    Painter painter(window.Renderer());
    texture.reset();
}

}  // namespace
}  // namespace engine
