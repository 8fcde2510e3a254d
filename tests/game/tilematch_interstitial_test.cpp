// Guards the player's peace: an advert that he has not asked for comes between two levels at most, and never once he has bought
// that none does.
#include "game/framework/util/PrefsUtil.h"
#include "game/platform/ads/AdController.h"
#include "game/platform/ads/InterstitialPacer.h"
#include "tests/game/BoardStage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {
namespace {

struct InterstitialTest : BoardStage {
    InterstitialTest() { The<AdController>().Init(); }
    static void Decline(int times) {
        for (int i = 0; i < times; ++i) InterstitialPacer::TryShowInterstitial("UIBoxAward");
    }
    // The page of a lost level has closed, and the next one is wanted.
    void GoOn() {
        model.SetLevelLost();
        board->StartNewGame();
        Steps(0.5f);
    }
    bool IsPlaying() {
        loop.StepUntil([&] { return board->IsPlaying() && !board->IsBusy(); }, 5);
        return board->IsPlaying() && !board->IsBusy();
    }

    ScriptedAds ads;
};

}  // namespace

TEST_F(InterstitialTest, ComesBetweenTwoLevelsAfterEveryThirdRefusal) {
    StartLevel(1);
    Decline(2);
    GoOn();
    EXPECT_TRUE(ads.requests.empty());
    ASSERT_TRUE(IsPlaying());

    Decline(1);
    Steps(30);
    EXPECT_TRUE(ads.requests.empty()) << "never over a level";
    board->StartNewGame();
    Steps(0.5f);
    EXPECT_TRUE(ads.requests.empty()) << "nor over one that the player begins again";
    ASSERT_TRUE(IsPlaying());

    GoOn();
    ASSERT_EQ(ads.requests.size(), 1u);
    EXPECT_EQ(ads.requests[0].placement, "UIBoxAward");
    ads.isCovering = true;
    Steps(10);
    EXPECT_FALSE(board->IsPlaying()) << "the next level waits for its end";
    ads.isCovering = false;
    ads.Tell(AdEvent::Step::Hidden);
    EXPECT_TRUE(IsPlaying());
}

TEST_F(InterstitialTest, NothingComesForAMinuteAfterAnAdvert) {
    const auto watching = The<AdController>().ShowRewardVideoAd("test");
    ads.Tell(AdEvent::Step::Rewarded);
    Steps(0.1f);
    ASSERT_TRUE(watching.Get());
    for (const auto& [seconds, adverts] : {std::pair{50, 1u}, {61, 2u}}) {
        Steps(float(seconds - The<AdController>().LastWatchAdTime()));
        Decline(3);
        GoOn();
        EXPECT_EQ(ads.requests.size(), adverts);
        EXPECT_TRUE(IsPlaying());
    }
}

TEST_F(InterstitialTest, WhoeverHasRemovedThemSeesOnlyWhatHeAsksFor) {
    PrefsUtil::SetBool("RemoveAds", true);
    auto& adverts = The<AdController>();
    adverts.LoadInterstitial();
    for (int i = 0; i < 5; ++i) {
        Decline(3);
        GoOn();
        ASSERT_TRUE(IsPlaying());
    }
    EXPECT_TRUE(ads.loads.empty());
    EXPECT_TRUE(ads.requests.empty());

    const auto watching = adverts.ShowRewardVideoAd("test");
    ads.Tell(AdEvent::Step::Rewarded);
    Steps(0.1f);
    EXPECT_TRUE(watching.Get());
}

}  // namespace Taplo
