// Guards the way of flying rewards, and that what callers do at their landing happens exactly once.
#include <functional>
#include <map>

#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "engine/draw/Text.h"
#include "engine/ui/Label.h"
#include "game/effects/CatmullRomUtil.h"
#include "game/effects/EffAddNum.h"
#include "game/effects/EffFlyStarEntity.h"
#include "game/effects/EffManager.h"
#include "game/effects/FlyItem.h"
#include "game/effects/UIParticleMove.h"
#include "game/ui/node/Pool.h"
#include "tests/engine/AllocationCounter.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/PageStage.h"

namespace Taplo {

using engine::Vec3;

TEST(CatmullRom, PassesThroughThePlacesItIsGiven) {
    struct Case {
        std::vector<Vec3> path;
        int samples;
        std::vector<Vec3> first;  // of the result
    };
    const Case cases[] = {
        {{{0, 0}, {3, 0}}, 1, {{1.5f, 0}, {3, 0}}},
        {{{2, 2}, {2, 2}}, 1, {{2, 2}, {2, 2}}},
        {{{0, 0}, {1, 1}, {0, 0}}, 2, {{0.2593f, 0.2593f}, {0.7407f, 0.7407f}, {1, 1}}},
        {{{0, 0}, {3, 0}}, 0, {}},
    };
    for (auto& [path, samples, first] : cases) {
        const auto places = CatmullRomUtil::SamplePath(path, samples);
        ASSERT_EQ(places.size(), path.size() * std::size_t(samples));
        for (std::size_t i = 0; i < first.size(); ++i) EXPECT_LT((places[i] - first[i]).Length(), 0.001f) << i;
        if (!places.empty()) EXPECT_LT((places.back() - path.back()).Length(), 0.00001f);
    }
    EXPECT_ANY_THROW(CatmullRomUtil::SamplePath(std::vector<Vec3>{{1, 1}}, 15));
}

class FlyTest : public PageStage {
protected:
    FlyTest() {
        TakePage(UIParticleMove::Path);
        WritePage("Counter", "Counter stretch\n  + Canvas order=200\n  + PageBase _isPopup\n  counter at=200,-900\n");
    }
    void MakeLayer() {
        const auto making = UIParticleMove::Create();
        loop.StepUntil([&] { return !making.IsPending(); });
        layer = making.Get().Get();
        Steps(0.02f);
    }
    std::map<const engine::SceneObject*, Vec3> Icons() const {
        std::map<const engine::SceneObject*, Vec3> places;
        for (auto* icon : layer->Object().Children())
            if (icon->IsActiveSelf() && icon->Get<FlyItem>()->item != ItemType::None) places[icon] = icon->WorldPosition();
        return places;
    }

    engine::Random random{1};
    UIParticleMove* layer = nullptr;
    int told = 0;
    const UIParticleMove::Action tell = [this] { ++told; };
};

TEST_F(FlyTest, IconsLandOneAfterTheOtherWhereTheyAreCounted) {
    MakeLayer();
    layer->AddFlyEndPos(ItemType::Diamond, {-300, 800});
    layer->AddFlyEndPos(ItemType::Fragment, {300, 800});
    const Vec3 start{0, -500};
    const struct {
        ItemType type;
        std::function<float(ItemType)> fly;
        int tells;
    } cases[] = {
        {ItemType::Diamond, [&](ItemType type) { return UIParticleMove::IconFly(type, 100, start, start, tell); }, 1},
        {ItemType::Fragment, [&](ItemType type) { return UIParticleMove::IconFly(type, 1, start, {}, tell); }, 1},
        {ItemType::Fragment, [&](ItemType type) { return UIParticleMove::FlySingleCoin(3, start, 0.8f, type, tell); }, 1},
        {ItemType::Wheel, [&](ItemType type) { return UIParticleMove::FlySingleCoin(1, start, 0.8f, type, tell); }, 1},
        {ItemType::Diamond, [&](ItemType) { return UIParticleMove::FlyBigDiamond({}); }, 0},
    };
    for (auto& [type, fly, tells] : cases) {
        told = 0;
        const float landing = fly(type);
        auto icons = Icons();
        const std::size_t count = icons.size();
        std::vector<float> landings;
        for (float time = 0.01f; landings.size() < count; time += 0.01f) {
            ASSERT_LT(time, 4);
            EXPECT_TRUE(layer->IsFlying(type));
            loop.Step(0.01f);
            const auto now = Icons();
            for (auto& [icon, before] : icons) {
                const auto found = now.find(icon);
                const Vec3 place = found == now.end() ? layer->GetFlyEndPos(type) : found->second;
                EXPECT_LT((place - before).Length(), 90) << "an icon jumps after " << time << " s";
                if (found == now.end()) landings.push_back(time);
            }
            icons = now;
        }
        Steps(0.02f);
        EXPECT_EQ(told, tells);
        EXPECT_NEAR(landings.front(), landing, 0.03f);
        EXPECT_GE(landings.back() - landings.front(), std::min(0.04f * float(count - 1), 0.5f)) << "they pile up";
        EXPECT_FALSE(layer->IsFlying(type));
    }
}

// Its own balance is the one that the player looks at.
TEST_F(FlyTest, IconsForAPageThatCountsForItselfLeaveTheCurrencyBarAlone) {
    MakeLayer();
    layer->AddFlyEndPos(ItemType::Coin, {-300, 800});
    const auto& page = Open("Counter")->Object();
    const Vec3 counter = page.Find("counter")->WorldPosition();
    const float landing = UIParticleMove::IconFly2(ItemType::Coin, 100, {}, {}, *page.Find("counter"), tell);
    EXPECT_FALSE(layer->IsFlying(ItemType::Coin));
    Steps(landing - 0.03f);
    EXPECT_EQ(told, 0);
    float nearest = 1000;
    for (auto* icon : layer->Object().Children())
        if (icon->IsActiveSelf()) nearest = std::min(nearest, (icon->WorldPosition() - counter).Length());
    EXPECT_LT(nearest, 80);
    Steps(0.06f);
    EXPECT_EQ(told, 1);
}

TEST_F(FlyTest, IconsForAPageThatCountsForItselfGoWithIt) {
    const auto areSeen = [&] {
        return std::ranges::any_of(layer->Object().Children(),
                                   [](engine::SceneObject* icon) { return icon->IsActive() && icon->LocalScale().x > 0; });
    };
    MakeLayer();
    const std::pair<const char*, std::function<void(PageBase&)>> ways[]{
        {"leaves", [](PageBase& page) { page.Leave(); }},
        {"closed", [](PageBase& page) { page.Close(); }},
        {"destroyed", [](PageBase& page) { page.Object().Destroy(); }},
    };
    for (auto& [way, go] : ways) {
        SCOPED_TRACE(way);
        told = 0;
        PageBase* page = Open("Counter");
        UIParticleMove::IconFly2(ItemType::Coin, 10, {}, {}, *page->Object().Find("counter"), tell);
        Steps(0.5f);
        EXPECT_TRUE(areSeen());
        go(*page);
        Steps(0.2f);
        EXPECT_FALSE(areSeen());
        Steps(2);
        EXPECT_EQ(told, 1) << "what they stood for comes all the same";
        EXPECT_EQ(layer->Get<Pool>()->Count(), 0);
    }
}

TEST_F(FlyTest, AStarPopsUpFliesToItsPlaceAndReportsOnce) {
    TakePage("Common/EffFlyStar");
    auto& star = *assets.LoadNow<engine::Template>("Common/EffFlyStar")->Build().Get<EffFlyStarEntity>();
    const Vec3 from{0, -500}, to{-300, 800};
    for (int round = 0; round < 2; ++round) {
        told = 0;
        star.Show(from, to, tell);
        Steps(1.35f);
        EXPECT_LT((star.Object().WorldPosition() - from).Length(), 1);
        EXPECT_GT(star.GetScaleX(), 0.5f);
        Steps(0.7f);
        EXPECT_LT((star.Object().WorldPosition() - to).Length(), 1);
        EXPECT_EQ(told, 0);
        Steps(0.5f);
        EXPECT_EQ(told, 1);
        EXPECT_FALSE(star.IsActiveSelf());
    }
}

TEST_F(FlyTest, WhatFollowsALandingComesOnceAlsoWithoutIcons) {
    const auto fly = [&](int count) {
        told = 0;
        const float landing = UIParticleMove::FlySingleCoin(count, {}, 0.8f, ItemType::Coin, tell);
        Steps(2);
        EXPECT_EQ(told, 1);
        return landing;
    };
    EXPECT_EQ(fly(3), 0) << "there is no layer yet";
    EXPECT_EQ(UIParticleMove::FlyBigDiamond({}), 0);
    MakeLayer();
    EXPECT_EQ(fly(0), 0);
    EXPECT_GT(fly(3), 0);
}

TEST_F(FlyTest, AHundredIconsFlyWithoutAllocations) {
    MakeLayer();
    layer->AddFlyEndPos(ItemType::Diamond, {-300, 800});
    UIParticleMove::FlySingleCoin(100, {}, 1, ItemType::Diamond, tell);
    Steps(0.05f);
    const AllocationCounter allocations;
    Steps(0.9f);
    EXPECT_EQ(allocations.Count(), 0);
    EXPECT_EQ(Icons().size(), 100u);
}

TEST_F(FlyTest, ABonusRisesAndItsTextIsUsedAgain) {
    TakePage("GameScene/EffManager");
    const engine::TextPainter texts{TextFontFolder()};
    engine::SceneObject& manager = assets.LoadNow<engine::Template>("GameScene/EffManager")->Build();
    Steps(0.01f);
    std::size_t made = 0;
    for (int round = 0; round < 2; ++round) {
        The<EffManager>().ShowBonusAwardDiamond(1500, {100, -200});
        The<EffManager>().ShowBonusAwardCoin(20, {0, 0});
        Steps(0.3f);
        const auto shown = manager.GetAllBelow<EffAddNum>();
        ASSERT_EQ(shown.size(), 2u);
        EXPECT_EQ(shown[0]->Object().Find("num_txt")->Get<engine::Label>()->Text(), "+1,500");
        EXPECT_EQ(shown[0]->GetX(), 100);
        EXPECT_GT(shown[0]->GetY(), -100);
        EXPECT_EQ(shown[0]->GetAlpha(), 1);
        Steps(1.5f);
        EXPECT_TRUE(manager.GetAllBelow<EffAddNum>().empty());
        if (round == 0) made = manager.Children().size();
    }
    EXPECT_EQ(manager.Children().size(), made);
}

// The game may end at any moment.
TEST_F(FlyTest, IconsEndWithTheGame) {
    MakeLayer();
    layer->AddFlyEndPos(ItemType::Diamond, {-300, 800});
    UIParticleMove::IconFly(ItemType::Diamond, 10, {}, {}, tell);
    Steps(0.7f);
    UIParticleMove::FlySingleCoin(3, {}, 1, ItemType::Coin, tell);
    scene.Unload();
    Steps(0.1f);
    EXPECT_FALSE(UIParticleMove::Instance);
    UIParticleMove::FlySingleCoin(3, {}, 1, ItemType::Coin);
}

}  // namespace Taplo
