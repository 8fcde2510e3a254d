// Guards that every level finds a map to play on, also when its own is missing or broken.
#include <gtest/gtest.h>

#include "game/tilematch/rules/LevelRules.h"
#include "game/tilematch/rules/MapConfigLoader.h"
#include "tests/game/PageStage.h"

namespace Taplo {

class MapLoaderTest : public PageStage {
protected:
    MapLoaderTest() { MapConfigLoader::Register(assets); }

    void WriteMap(int number, const std::string& text) {
        folder.Write("TileMatchGame/MapConfigs/" + std::to_string(number) + ".map", text);
    }
    AssetPtr<MapConfig> Load(int level) {
        auto loading = MapConfigLoader::LoadMap(level);
        while (loading.IsPending()) scheduler.RunReady();
        return loading.Get();
    }
};

TEST_F(MapLoaderTest, FindsTheMapOrTheFirstOne) {
    const std::string map = R"({"p":[0,0,0],"l":[{"p":[0,0,-100],"t":[[0,0,0],[100,0,0],[200,0,0]]}]})";
    WriteMap(1, map);
    WriteMap(11, map);
    WriteMap(12, "{");
    EXPECT_EQ(Load(11)->level, 11);
    const int again = kMapCount + 1;
    EXPECT_EQ(Load(again)->level, 11) << "the maps come again";
    EXPECT_EQ(Load(again)->tiles.front().x, -2) << "mirrored";
    EXPECT_EQ(Load(again + kMapCount - 10)->tiles.front().x, 0) << "and back";
    EXPECT_EQ(Load(12)->level, 1) << "broken";
    EXPECT_EQ(Load(13)->level, 1) << "missing";
    WriteMap(14, R"({"p":[0,0,0],"l":[{"p":[0,0,-100],"t":[[0,0,0],[100,0,0]]}]})");
    EXPECT_EQ(Load(14)->level, 1) << "without a whole triple";
    folder.Write("TileMatchGame/MapConfigs/1.map", "");
    EXPECT_ANY_THROW(Load(13)) << "nothing is left to play on";
}

}  // namespace Taplo
