// Guards the room for words in shared textures: nothing that is shown is overwritten, and what nobody shows is used again.
#include <random>

#include <gtest/gtest.h>

#include "engine/core/Worker.h"
#include "engine/draw/ShelfPacker.h"
#include "engine/draw/Text.h"
#include "tests/engine/DrawStage.h"
#include "tests/engine/TextFontFolder.h"

namespace engine {

TEST(ShelfPacker, KeepsCellsApartAndGivesTheirRoomBack) {
    constexpr int kSide = 256;
    ShelfPacker packer(kSide, kSide);
    std::vector<ShelfPacker::Cell> cells;
    std::mt19937 random(7);
    int refused = 0;
    for (int i = 0; i < 5000; ++i) {
        if (!cells.empty() && random() % 5 < 2) {
            std::swap(cells[random() % cells.size()], cells.back());
            packer.Remove(cells.back());
            cells.pop_back();
        }
        auto cell = packer.Add(4 + int(random() % 60), 8 + int(random() % 24));
        if (!cell) {
            ++refused;
            continue;
        }
        ASSERT_TRUE(cell->x >= 0 && cell->y >= 0 && cell->x + cell->width <= kSide && cell->y + cell->height <= kSide);
        for (auto& other : cells)
            ASSERT_TRUE(cell->x >= other.x + other.width || other.x >= cell->x + cell->width ||
                        cell->y >= other.y + other.height || other.y >= cell->y + cell->height);
        cells.push_back(*cell);
    }
    EXPECT_GT(refused, 0);
    for (auto& cell : cells) packer.Remove(cell);
    EXPECT_TRUE(packer.IsEmpty());
    EXPECT_TRUE(packer.Add(kSide, kSide));
}

class TextSpaceTest : public DrawStage {
protected:
    static std::string Word(int number) {
        std::string word = "Word";
        for (int rest = number; rest > 0; rest /= 26) word += char('a' + rest % 26);
        return word;
    }
    // As many words as one texture has room for, all of them in use.
    std::vector<TextLayout> FillTexture(const TextStyle& style, const std::string& ending = "") {
        std::vector<TextLayout> shown;
        for (TextPainter trial(TextFontFolder()); trial.TextureCount() < 2;)
            shown.push_back(trial.Lay(Word(int(shown.size())) + ending, style, {}));
        const std::size_t count = shown.size() - 1;  // the last one has opened the second texture
        shown.clear();
        while (shown.size() < count) shown.push_back(texts.Lay(Word(int(shown.size())) + ending, style, {}));
        return shown;
    }

    TextPainter texts{TextFontFolder()};
};

TEST_F(TextSpaceTest, NeverOverwritesWhatIsShown) {
    TextStyle style{.size = 90, .isRich = false};
    auto shown = texts.Lay("These words stay on the screen 0123456789", style, {});
    std::size_t textures = 0;
    for (int i = 0; i < 600; ++i) {
        auto passing = texts.Lay(Word(i), style, {});
        for (auto& run : passing.runs)
            for (auto& kept : shown.runs)
                ASSERT_FALSE(run.texture.get() == kept.texture.get() && run.uv.Touches(kept.uv)) << Word(i);
        if (i == 300) textures = texts.TextureCount();
    }
    EXPECT_EQ(texts.TextureCount(), textures);  // hundreds of words later they still share the same room
    EXPECT_LE(textures, 16u);
}

// All signs of numbers are drawn at once, and they must not push out the digit that was asked for.
TEST_F(TextSpaceTest, NumbersOfEverySizeComeWhereHundredsOfWordsAreInUse) {
    auto shown = FillTexture({.size = 40, .isRich = false});
    EXPECT_GT(shown.size(), 300u);
    shown.resize(shown.size() - 12);  // some room for them is left
    for (int size = 20; size < 120; ++size)
        for (const char* digit : {"0", "7"}) {
            const TextLayout number = texts.Lay(digit, {.size = float(size), .isRich = false}, {});
            ASSERT_EQ(number.runs.size(), 1u);
            ASSERT_GT(number.runs[0].uv.Width(), 0) << size;
        }
}

TEST_F(TextSpaceTest, WordsOfATextDoNotPushEachOtherOutBeforeItHoldsThem) {
    const TextStyle style{.size = 90, .isRich = false};
    auto shown = FillTexture(style, "FillsTheRowLong");
    shown.pop_back();                                       // one row is free
    SDL_ShowWindow(SDL_RenderGetWindow(painter.Handle()));  // who watches does not wait for words
    Workers workers;
    Loop loop;
    TextLayout layout;
    int frames = 0;
    while (frames < 50 && !texts.LayIfDrawn("FirstFillsTheRowLong SecondFillsTheRowLong", style, {}, layout)) {
        workers.WaitForAll();
        loop.Step(0.01f);
        ++frames;
    }
    EXPECT_LT(frames, 10);
}

TEST_F(TextSpaceTest, WordsOnVeryFineScreensShareTheirRoomToo) {
    texts.SetPixelsPerUnit(4);
    for (int i = 0; i < 50; ++i) {
        const auto passing = texts.Lay(Word(i) + "IsWide", {.size = float(100 + i % 7), .isRich = false}, {});
        ASSERT_GT(passing.size.x * texts.PixelsPerUnit(), 1024);
    }
    EXPECT_LE(texts.TextureCount(), 3u);
}

}  // namespace engine
