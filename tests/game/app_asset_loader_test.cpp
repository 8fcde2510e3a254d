// What is loaded by key stays loaded until it has been released as often.
#include <memory>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "game/framework/assets/AddressableAssetLoader.h"
#include "tests/engine/LogWatch.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;

namespace {

struct Thing : engine::Asset {
    Thing() { ++alive; }
    ~Thing() override { --alive; }
    static inline int alive = 0;
};

struct AssetLoader : testing::Test {
    AssetLoader() {
        stage.assets.Register<Thing>({".thing",
                                      [](std::string, std::string) -> engine::Task<std::shared_ptr<engine::Asset>> {
                                          co_await engine::NextFrame();
                                          co_return std::make_shared<Thing>();
                                      },
                                      [](const std::string&, const std::string&) { return std::make_shared<Thing>(); }});
        for (const char* key : {"A", "A/B", "A/B/C", "A/D", "A//E", "a/B"})
            stage.folder.Write("assets/" + std::string(key) + ".thing", "");
    }
    FrameworkStage stage;
    AddressableAssetLoader loader;
};

}  // namespace

TEST_F(AssetLoader, ReleasesOneLoadAtATimeOrElseWholeFolders) {
    struct Case {
        std::vector<const char*> loads, releases;
        std::vector<int> alive;  // after each release
    };
    const Case cases[] = {
        {{"A/B", "A/B"}, {"A/B", "A/B", "A/B"}, {1, 0, 0}},
        {{"A/B", "A/D"}, {"A"}, {0}},
        {{"A/B", "A/B/C"}, {"A/B", "A/B"}, {1, 0}},
        {{"A", "A/B"}, {"A", "A"}, {1, 0}},
        {{"A/B", "a/B"}, {"A/B"}, {1}},
        {{"A//E"}, {"A/E", "A//E"}, {1, 0}},
        {{"A/B"}, {"", "/A/B", "A/B/", "A/B/C", "B", "A/B"}, {1, 1, 1, 1, 1, 0}},
    };
    for (const auto& [loads, releases, alive] : cases) {
        SCOPED_TRACE(testing::PrintToString(loads));
        AddressableAssetLoader fresh;
        for (auto* key : loads) {
            const auto load = fresh.Load<Thing>(key);
            stage.Run(0.2);
            ASSERT_TRUE(load.IsDone() && load.Get());
        }
        std::vector<int> counted;
        for (auto* key : releases) {
            fresh.Release(key);
            counted.push_back(Thing::alive);
        }
        EXPECT_EQ(counted, alive);
    }
}

TEST_F(AssetLoader, TellsAfterCompletionAlsoOfFailures) {
    std::string told;
    engine::Task<AssetPtr<Thing>> load;
    load = loader.Load<Thing>("A/B", [&](AssetPtr<Thing> thing) { told += thing && load.IsDone() ? "loaded " : "missing "; });
    const auto missing = loader.Load<Thing>("A/X", [&](AssetPtr<Thing> thing) { told += thing ? "loaded " : "missing "; });
    const auto many = loader.LoadMany<Thing>({"A/D", "A/X", "A/B"}, [&](auto things) { told += std::to_string(things.size()); });
    const auto none = loader.LoadMany<Thing>({});
    stage.Run(0.5);
    EXPECT_EQ(told, "missing loaded 3");
    EXPECT_EQ(missing.Get(), nullptr);
    EXPECT_TRUE(none.Get().empty());
    ASSERT_EQ(many.Get().size(), 3u);
    EXPECT_EQ(many.Get()[0]->key, "A/D");
    EXPECT_EQ(many.Get()[1], nullptr);
    EXPECT_EQ(many.Get()[2], load.Get());
}

TEST_F(AssetLoader, GivesResourcesAtOnceWithoutKeepingThem) {
    LogWatch log;
    EXPECT_EQ(AssetLoaderBase::Find(), &loader);
    EXPECT_EQ(loader.LoadResource<Thing>("A/B")->key, "A/B");
    EXPECT_EQ(Thing::alive, 0);
    EXPECT_EQ(loader.LoadResource<Thing>("A/X"), nullptr);
    EXPECT_EQ(loader.LoadAllResources<Thing>("A").size(), 4u);
    EXPECT_TRUE(loader.LoadAllResources<Thing>("Nowhere").empty());
    EXPECT_TRUE(log.lines.empty());
}
