// Guards that a flying gift pays what it promised, once, however its advert ends and whenever the game is killed.
#include "engine/core/Random.h"
#include "engine/files/Preferences.h"
#include "engine/files/Store.h"
#include "game/data/PlayerPrefsData.h"
#include "game/data/TileMatchGameData.h"
#include "game/framework/events/EventKeys.h"
#include "game/gifts/FlyGiftBox.h"
#include "game/gifts/FlyGiftMgr.h"
#include "game/platform/ads/AdController.h"
#include "tests/game/AfterKill.h"
#include "tests/game/BoundPage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {
namespace {

using enum AdEvent::Step;

constexpr float kUntilItFlies = 4, kUntilTheNext = 13;  // seconds

class FlyingGiftTest : public BoundPages<> {
protected:
    FlyingGiftTest() {
        WriteBoundPage<FlyGiftBox>("");
        folder.Write("Dador/Cfgs/FlyGiftCfg.table",
                     "mId  mCatalog  mName  mType    mProbability  mMinCount  mMaxCount  mIcon\n"
                     "1    0         -      Diamond  1             100        999        -\n");
        RegisterTable<FlyGiftCfg>(assets);
        gifts.Init();
        The<AdController>().Init();
    }
    ~FlyingGiftTest() override { store.Commit(); }

    void StartLevel(int level) {
        tiles->CurLv = level;
        Dador::Publish(EventKeys::OnNewGame);
        loop.WaitForLoads();
        Steps(kUntilItFlies);
    }
    PageBase* Page() { return Dador::GetPage(FlyGiftBox::Path); }
    engine::SceneObject& Find(const char* element) { return *Page()->Object().Find(element); }
    void Tap() { input.TapObject(Find("sky_tr/anim/btn")); }
    int Promised() const { return int(ads.requests.back().prize.amount); }
    int AfterKill() {
        return Taplo::AfterKill<FlyGiftData>(store, [](auto&) { return PlayerPrefsData::GetDiamond(); });
    }

    engine::Random random{1};
    engine::Store store{(folder.path / "save").string()};
    engine::Preferences preferences;
    ScriptedAds ads;
    std::unique_ptr<TileMatchGameData> tiles = TileMatchGameData::CreateInstance();
    FlyGiftMgr& gifts = The<FlyGiftMgr>();
};

}  // namespace

TEST_F(FlyingGiftTest, PaysWhatThePlayerTappedOnceHoweverTheAdvertEnds) {
    StartLevel(2);
    Tap();
    Tap();
    ASSERT_EQ(ads.shown.size(), 1U);
    const int gift = Promised();
    EXPECT_TRUE(gift >= 100 && gift <= 999) << gift;
    ads.isCovering = true;
    Steps(100);  // longer than a flight
    ads.isCovering = false;
    ads.Tell(Hidden);
    Steps(0.1f);
    Tap();
    ads.Tell(DisplayFailed);
    Steps(0.1f);
    EXPECT_EQ(AfterKill(), 0);

    Tap();
    ASSERT_EQ(ads.shown.size(), 3U) << "it flies on";
    EXPECT_EQ(Promised(), gift) << "the same one";
    ads.Tell(Rewarded);
    ads.Tell(Rewarded);
    loop.Step(0.01f);
    EXPECT_EQ(AfterKill(), gift);
    for (int taps = 0; taps < 100; ++taps) {
        Tap();
        Steps(0.1f);
    }
    EXPECT_EQ(ads.shown.size(), 3U);
    EXPECT_EQ(PlayerPrefsData::GetDiamond(), gift);

    Steps(kUntilTheNext - 10);
    Tap();
    ASSERT_EQ(ads.shown.size(), 4U) << "the next one comes";
    ads.Tell(Rewarded);
    Steps(0.1f);
    EXPECT_EQ(PlayerPrefsData::GetDiamond(), gift + Promised());
}

TEST_F(FlyingGiftTest, ComesWhenANewPlayerHasWonAndPointsAtItselfOnceInAVisitUntilItWasTapped) {
    constexpr float kCrossing = 9, kPoints = 6, kRound = 53;
    StartLevel(1);
    EXPECT_FALSE(Page());
    StartLevel(2);
    const PageBase* page = Page();
    ASSERT_TRUE(page);
    StartLevel(3);
    EXPECT_EQ(Page(), page) << "one is enough";
    const auto& hand = Find("sky_tr/anim/btn/nodeTipHand");
    Steps(kCrossing - kUntilItFlies);
    EXPECT_TRUE(hand.IsActive());
    Steps(kPoints);
    EXPECT_FALSE(hand.IsActive());
    Steps(kRound);
    EXPECT_FALSE(hand.IsActive());
    Tap();
    ads.Tell(Rewarded);
    Steps(kUntilTheNext + kCrossing);
    EXPECT_FALSE(hand.IsActive());
    EXPECT_FALSE(Taplo::AfterKill<FlyGiftData>(store, [](auto& data) { return data.ShouldShowTip(); }));
}

}  // namespace Taplo
