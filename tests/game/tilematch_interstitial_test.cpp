// Guards the player's peace: an advert that he has not asked for comes between two levels at most, and never once he has bought
// that none does.
#include "game/framework/util/PrefsUtil.h"
#include "game/platform/ads/AdController.h"
#include "game/platform/ads/InterstitialPacer.h"
#include "game/tilematch/rules/SimplePlayer.h"
#include "tests/game/BoardStage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {
namespace {

struct InterstitialTest : BoardStage {
    InterstitialTest() {
        The<AdController>().Init();
        StartLevel(1);
    }
    static void Decline(int times) {
        for (int i = 0; i < times; ++i) InterstitialPacer::TryShowInterstitial("UIBoxAward");
    }
    // Ends the level, and leaves its page.
    void GoOn() {
        SimplePlayer player(SimplePlayer::Style::Careful, random);
        while (board->Rules()->State() == BoardState::Playing) Touch(player.Choose(*board->Rules()));
        const auto page = [] {
            PageBase* lost = Dador::GetPage("TileMatchGame/UILose");
            return lost ? lost : Dador::GetPage("TileMatchGame/UIFinish");
        };
        ASSERT_TRUE(loop.StepUntil(page));
        Steps(0.5f);
        page()->Leave();
        Steps(0.1f);
        const PageBase* above = page();
        EXPECT_TRUE(above && above->IsLeaving()) << "what follows comes while it goes";
    }
    bool IsPlaying() {
        const auto isPlaying = [&] { return !model.IsLevelOver() && board->IsPlaying() && !board->IsBusy(); };
        loop.StepUntil(isPlaying, 5);
        return isPlaying();
    }

    ScriptedAds ads;
};

}  // namespace

TEST_F(InterstitialTest, ComesBetweenTwoLevelsAfterEveryThirdRefusal) {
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
    EXPECT_TRUE(model.IsLevelOver()) << "the next level waits for its end";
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
