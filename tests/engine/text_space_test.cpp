// Guards the room for words in shared textures: nothing that is shown is overwritten, and what nobody shows is used again.
#include <random>

#include <gtest/gtest.h>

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
    TextPainter texts{TextFontFolder()};
};

TEST_F(TextSpaceTest, NeverOverwritesWhatIsShown) {
    TextStyle style{.size = 90, .isRich = false};
    auto shown = texts.Lay("These words stay on the screen 0123456789", style, {});
    std::size_t textures = 0;
    for (int i = 0; i < 600; ++i) {
        std::string word = "Word";
        for (int rest = i; rest > 0; rest /= 26) word += char('a' + rest % 26);
        auto passing = texts.Lay(word, style, {});
        for (auto& run : passing.runs)
            for (auto& kept : shown.runs)
                ASSERT_FALSE(run.texture.get() == kept.texture.get() && run.uv.Touches(kept.uv)) << word;
        if (i == 300) textures = texts.TextureCount();
    }
    EXPECT_EQ(texts.TextureCount(), textures);  // hundreds of words later they still share the same room
    EXPECT_LE(textures, 16u);
}

}  // namespace engine
