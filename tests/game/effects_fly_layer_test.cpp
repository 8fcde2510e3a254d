// Guards the way of flying rewards, and that what callers do at their landing happens exactly once.
#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "game/effects/CatmullRomUtil.h"
#include "game/effects/UIParticleMove.h"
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
        WritePage("Common/UIParticleMoveMain",
                  "Layer anchor=stretch\n"
                  "  + Canvas order=600\n"
                  "  + UIParticleMove _obj=icon InstansCount=2 FlyCur=\"0,0 1,1\"\n"
                  "  icon hidden\n"
                  "    + Image\n"
                  "    + FlyItem\n");
        const auto making = UIParticleMove::Create();
        loop.StepUntil([&] { return !making.IsPending(); });
        layer = making.Get().Get();
        Steps(0.02f);
    }
    int Flying() const {
        int count = 0;
        for (auto* icon : layer->Object().Children()) count += icon->IsActiveSelf();
        return count;
    }
    engine::Random random{1};
    UIParticleMove* layer = nullptr;
};

TEST_F(FlyTest, IconsLandWhereTheirTypeIsCountedAndTellOnce) {
    layer->AddFlyEndPos(ItemType::Diamond, {-300, 800});
    layer->AddFlyEndPos(ItemType::Fragment, {300, 800});
    EXPECT_EQ(layer->GetFlyEndPos(ItemType::Gold), Vec3(-300, 800)) << "to the diamonds, without a place of its own";

    int told = 0;
    const auto tell = [&] { ++told; };
    layer->FlySingleCoin(3, {0, 0}, 0.8f, false, ItemType::Fragment, false, tell);
    EXPECT_EQ(Flying(), 3) << "more than there were in stock";
    Steps(0.7f);
    EXPECT_EQ(told, 0);
    for (auto* icon : layer->Object().Children())
        if (icon->IsActiveSelf()) EXPECT_GT(icon->WorldPosition().x, 200);
    Steps(0.2f);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Flying(), 0);

    layer->FlySingleCoin(0, {0, 0}, 0.8f, false, ItemType::Diamond, false, tell);
    EXPECT_EQ(told, 2) << "callers pay in it: it comes without icons, too";
}

}  // namespace Taplo
