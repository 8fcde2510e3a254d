// Guards that a check-in day pays once, plain or ten times, and that nobody loses it who only looks at its gift.
#include "engine/core/Random.h"
#include "engine/draw/Text.h"
#include "engine/files/Preferences.h"
#include "engine/files/Store.h"
#include "engine/ui/Label.h"
#include "game/daily/CheckInMgr.h"
#include "game/daily/UICheckIn.h"
#include "game/daily/UIDailyReward.h"
#include "game/data/PlayerPrefsData.h"
#include "game/platform/ads/AdController.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/AfterKill.h"
#include "tests/game/PageStage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {
namespace {

using enum AdEvent::Step;

class CheckInTest : public PageStage {
protected:
    CheckInTest() {
        clock.SetUnixSeconds(1'767'000'000);
        TakePage(UICheckIn::Path);
        TakePage(UIDailyReward::Path);
        TakePage("Common/TipLayer");
        assets.Register<engine::SpriteAtlas>(
            {".atlas", {}, [](auto&, auto&) { return std::make_shared<engine::SpriteAtlas>(); }});
        folder.Write("CheckIn/AtlasTexture.atlas", "");
        folder.Write("Dador/Cfgs/CheckInCfg.table", ReadAsset("tables/Dador/Cfgs/CheckInCfg.table"));
        RegisterTable<CheckInCfg>(assets);
        The<AdController>().Init();
        days.Init();
    }
    ~CheckInTest() override { store.Commit(); }

    using Sums = std::array<int, 3>;
    static Sums Owned() { return {PlayerPrefsData::GetCoins(), PlayerPrefsData::GetDiamond(), PlayerPrefsData::GetGold()}; }
    Sums AfterKill() {
        return Taplo::AfterKill<CheckInData>(store, [](auto&) { return Owned(); });
    }
    // What the player has to own once the day has paid.
    Sums With(int day, int times, Sums owned) {
        for (auto& reward : days.RewardsOf(day))
            owned[std::size_t(reward.mType) - std::size_t(RewardType::Coin)] += times * reward.mMaxCount;
        return owned;
    }
    void Run(float seconds) {
        loop.WaitForLoads();
        Steps(seconds);
    }
    void Tap(const char* path, const std::string& element) {
        if (const PageBase* page = Dador::GetPage(path)) input.TapObject(*page->Object().Find("root_node/" + element));
    }
    void TapDay(int day) {
        Tap(UICheckIn::Path, fmt::format("day{}_tr", day + 1));
        Run(1);
    }
    bool IsGiftShown() { return Dador::GetPage(UIDailyReward::Path); }
    void MoveClock(double days) {
        clock.SetUnixSeconds(clock.UnixSeconds() + days * 86400);
        this->days.CheckNewDay();
        Run(0.1f);
    }

    engine::Random random{1};
    engine::Store store{(folder.path / "save").string()};
    engine::Preferences preferences;
    engine::TextPainter texts{TextFontFolder()};
    ScriptedAds ads;
    CheckInMgr& days = The<CheckInMgr>();
};

}  // namespace

TEST_F(CheckInTest, SevenDaysPayOnceEachWheneverTheGameIsKilledWhileItsPageStaysOpen) {
    days.Open();
    Run(1);
    for (int day = 0; day < CheckInData::kDays; ++day) {
        SCOPED_TRACE(day);
        for (const int other : {day - 1, day + 1}) {
            if (other >= 0 && other < CheckInData::kDays) TapDay(other);
            ASSERT_FALSE(IsGiftShown()) << other;
        }
        const int times = day % 2 == 0 ? 10 : 1;
        const Sums before = Owned(), after = With(day, times, before);
        TapDay(day);
        ASSERT_TRUE(IsGiftShown());
        if (times == 10) {
            const engine::SceneObject& label =
                *Dador::GetPage(UIDailyReward::Path)->Object().Find("root_node/doubleClaim_btn/label_txt");
            EXPECT_EQ(label.Get<engine::Label>()->Text(), fmt::format("Claim ×{}", times));
            for (const auto end : {Hidden, Rewarded}) {
                EXPECT_EQ(AfterKill(), before);
                for (int tap = 0; tap < 3; ++tap) Tap(UIDailyReward::Path, "doubleClaim_btn");
                Tap(UIDailyReward::Path, "singleClaim_btn");
                ads.Tell(end);
                Run(0.02f);
            }
            EXPECT_EQ(ads.requests.back().prize.amount > 0, days.RewardsOf(day).size() == 1)
                << "it names all that is paid, or nothing";
        } else {
            for (int tap = 0; tap < 3; ++tap) Tap(UIDailyReward::Path, "singleClaim_btn");
        }
        for (int step = 0; IsGiftShown(); ++step) {
            ASSERT_LT(step, 100) << "the page stays";
            EXPECT_EQ(AfterKill(), after);
            Tap(UIDailyReward::Path, "singleClaim_btn");
            Tap(UIDailyReward::Path, "doubleClaim_btn");
            Run(0.05f);
        }
        Run(1.5f);
        EXPECT_EQ(Owned(), after);
        EXPECT_EQ(PlayerPrefsData::GetShownBalance(RewardType::Gold), PlayerPrefsData::GetGold());
        const auto* card = Dador::GetPage(UICheckIn::Path)->Object().Find(fmt::format("root_node/day{}_tr/card", day + 1));
        EXPECT_EQ(card->Children().back()->Name(), "nodeCheckIn") << "nothing hides the check mark";
        TapDay(day);
        ASSERT_FALSE(IsGiftShown()) << "it was taken";
        MoveClock(day == 3 ? 5 : 1);  // some days without the game cost nothing
    }
    EXPECT_TRUE(days.data->HasAllCheckIn);
}

TEST_F(CheckInTest, WhoeverLeavesAGiftFindsItAgain) {
    days.Open();
    Run(1);
    for (int time = 0; time < 3; ++time) {
        TapDay(0);
        ASSERT_TRUE(IsGiftShown());
        time == 1 ? input.Press(engine::Key::Back) : Dador::GetPage(UIDailyReward::Path)->Close();
        Run(0.5f);
        EXPECT_EQ(Owned(), Sums());
        MoveClock(time);  // also on later days
    }
    TapDay(0);
    MoveClock(1);  // midnight passes while it shows
    Tap(UIDailyReward::Path, "singleClaim_btn");
    Run(3);
    EXPECT_EQ(Owned(), With(0, 1, {}));
}

TEST_F(CheckInTest, AClockThatIsSetBackBringsNothingTwiceAndLocksNothingForLong) {
    days.Open();
    Run(1);
    const auto claim = [&](int day) {
        const Sums before = Owned();
        TapDay(day);
        Tap(UIDailyReward::Path, "singleClaim_btn");
        Run(3);
        return Owned() != before;
    };
    EXPECT_TRUE(claim(0));
    MoveClock(-0.8);
    EXPECT_FALSE(claim(1));
    MoveClock(0.8);
    EXPECT_FALSE(claim(1));
    MoveClock(400);
    EXPECT_TRUE(claim(1));
    MoveClock(-400);
    EXPECT_FALSE(claim(2));
    MoveClock(1);
    EXPECT_TRUE(claim(2));
}

// Each line moves the clock under the open gift by so many days, one after the other.
TEST_F(CheckInTest, AGiftThatStaysOpenWhileTheClockChangesPaysOnceAndTheNextOneComesWithinADay) {
    const std::vector<double> kMoves[]{{1}, {-1, 1}, {1, -1}, {0.6}, {-0.6}, {400, -400}, {-400}};
    days.Open();
    Run(1);
    for (int day = 0; day < CheckInData::kDays; ++day) {
        SCOPED_TRACE(day);
        const Sums before = Owned();
        TapDay(day);
        ASSERT_TRUE(IsGiftShown());
        for (const double move : kMoves[day]) MoveClock(move);
        for (int tap = 0; tap < 3; ++tap) Tap(UIDailyReward::Path, "singleClaim_btn");
        Run(3);
        EXPECT_EQ(Owned(), With(day, 1, before));
        EXPECT_FALSE(days.data->CanTodayCheckIn);
        MoveClock(1);
    }
    EXPECT_TRUE(days.data->HasAllCheckIn);
}

}  // namespace Taplo
