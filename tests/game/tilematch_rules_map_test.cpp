// Guards the reading of map files: where tiles lie, in which order they are drawn, and mistakes that say where they are.
#include <string>

#include <gtest/gtest.h>

#include "game/tilematch/rules/MapConfig.h"

namespace Taplo {

namespace {

std::string WhatIsWrong(const std::string& text) {
    try {
        MapConfig::Read(text);
    } catch (const std::exception& mistake) {
        return mistake.what();
    }
    return "nothing";
}

}  // namespace

TEST(MapConfigTest, OffsetsAndDrawingOrder) {
    const auto map = MapConfig::Read(R"({"p":[50,-30,0],"l":[{"p":[10,10,-200],"t":[[40,20,0],[140,20,0],[40,120,0]]},)"
                                     R"({"p":[0,0,-300],"t":[[0,30,0]]},{"p":[0,0,-400],"t":[[0,30,0],[100,30,0]]}]})");
    const std::vector<TilePos> expected{{1, 1, 200}, {1, 0, 201}, {2, 0, 202}, {0.5f, 0, 300}, {0.5f, 0, 400}, {1.5f, 0, 401}};
    EXPECT_EQ(map.tiles, expected);
    EXPECT_EQ(map.levelData.LayerBase(1), 300);
    EXPECT_EQ(map.levelData.LayerOf(map.tiles[2]), 0);
    EXPECT_EQ(map.levelData.LayerOf(map.tiles[5]), 2);
}

TEST(MapConfigTest, MirroredMapsAreDrawnFromLeftToRightToo) {
    const std::string tiles = R"("l":[{"p":[0,0,-100],"t":[[0,100,0],[0,0,0],[150,0,0]]}]})";
    const auto map = MapConfig::Read(R"({"p":[0,0,0],)" + tiles);
    ASSERT_TRUE(map.mirrored);
    EXPECT_EQ(map.mirrored->tiles, (std::vector<TilePos>{{0, 1, 100}, {-1.5f, 0, 101}, {0, 0, 102}}));
    EXPECT_FALSE(MapConfig::Read(R"({"p":[0,0,0],"mirror":0,)" + tiles).mirrored) << "a letter";
}

TEST(MapConfigTest, OnlyWholeTriplesStay) {
    const auto map =
        MapConfig::Read(R"({"p":[0,0,0],"l":[{"p":[0,0,-100],"t":[[0,0,0],[100,0,0],[200,0,0],[0,100,0],[100,100,0]]}]})");
    const std::vector<TilePos> expected{{0, 0, 102}, {1, 0, 103}, {2, 0, 104}};
    EXPECT_EQ(map.tiles, expected) << "the first ones go";
    ASSERT_EQ(map.Mistakes().size(), 1u);
    EXPECT_EQ(map.Mistakes()[0], "tiles that make no whole triple: 2");
}

TEST(MapConfigTest, MistakesSayWhere) {
    EXPECT_EQ(WhatIsWrong(R"({"p":[0,0,0],"l":[{"p":[0,0,-100],"t":[[0,0,0],[1,2]]}]})"),
              "layer 1, tile 2 needs three numbers of a million at most");
    EXPECT_EQ(WhatIsWrong(R"({"p":[0,0,0],"l":[{"p":[0,0,-100]}]})"), "layer 1 needs its place p and its tiles t");
    EXPECT_EQ(WhatIsWrong(R"({"p":[0,0],"l":[]})"), "the map's place needs three numbers of a million at most");
    EXPECT_EQ(WhatIsWrong(R"({"p":[0,0,-1e9],"l":[]})"), "the map's place needs three numbers of a million at most");
    EXPECT_NE(WhatIsWrong("{"), "nothing");

    // Looking for mistakes among them, or dealing them, would never end.
    std::string many = "[0,0,0]", layers = R"({"p":[0,0,0],"t":[]})";
    for (int i = 0; i < 9; ++i) many += "," + many, layers += "," + layers;
    const std::string tooMany = "there are more than 300 tiles or layers";
    EXPECT_EQ(WhatIsWrong(R"({"p":[0,0,0],"l":[{"p":[0,0,-100],"t":[)" + many + "]}]}"), tooMany);
    EXPECT_EQ(WhatIsWrong(R"({"p":[0,0,0],"l":[)" + layers + "]}"), tooMany);

    struct Case {
        const char *tiles, *upperTiles, *mistake;
    };
    for (const Case& each : {
             Case{"[0,0,0],[100,0,0]", "[50,50,0]", ""},
             {"[0,0,0],[350,0,0]", "[50,50,0]", "layer 1, tile at 3.5, 0: out of sight"},
             {"[0,0,0],[50,0,0]", "[50,50,0]", "layer 1, tile at 0, 0: another one is too near"},
             {"[0,0,0],[100,0,0]", "[100,0,0]", "layer 1, tile at 1, 0: the next layer hides it"},
         }) {
        const std::string text = std::string(R"({"p":[0,0,0],"l":[{"p":[0,0,-100],"t":[)") + each.tiles +
                                 R"(]},{"p":[0,0,-200],"t":[)" + each.upperTiles + "]}]}";
        const auto mistakes = MapConfig::Read(text).Mistakes();
        EXPECT_EQ(mistakes.empty() ? "" : mistakes[0], each.mistake);
    }
}

}  // namespace Taplo
