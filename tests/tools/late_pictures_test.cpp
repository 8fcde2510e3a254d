// Guards the game on phones with slow storage, where a page is there before its pictures: adverts appear all the same, pay and
// go.
#include <string>

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/SceneDrawer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Input.h"
#include "game/data/PlayerPrefsData.h"
#include "game/platform/ads/AdController.h"
#include "game/platform/ads/UIHouseAd.h"
#include "game/rewards/UIDoubleAward.h"
#include "game/tilematch/UIFinish.h"
#include "game/ui/page/PageManager.h"
#include "tests/engine/LogWatch.h"
#include "tools/workbench/Player.h"
#include "tools/workbench/Stage.h"

namespace workbench {
namespace {

using engine::The;
using Taplo::AdController;
using Taplo::AdResult;
using Taplo::PageBase;
using Taplo::UIHouseAd;

class LatePicturesTest : public testing::Test {
protected:
    static constexpr float kLate = 1, kComes = 1, kLasts = 12.5f;

    LatePicturesTest() { stage.WaitForGame(); }
    ~LatePicturesTest() override {
        Wait(1);
        EXPECT_FALSE(Advert());
        EXPECT_EQ(The<engine::Clock>().timeScale, 1);
        EXPECT_TRUE(loop.StepUntil([] { return ReadyBoard() && !CoveringPage(); }, 10)) << "the player is not let go";
        EXPECT_EQ(log.lines, std::vector<std::string>());
    }

    void Wait(float seconds) {
        const double end = The<engine::Clock>().UnscaledTime() + seconds;
        loop.StepUntil([&] { return The<engine::Clock>().UnscaledTime() >= end; });
    }
    static UIHouseAd* Advert() { return The<engine::Scene>().FindFirst<UIHouseAd>(); }
    static bool IsSeen() {
        const UIHouseAd* advert = Advert();
        return advert && !The<engine::SceneDrawer>().IsAwaited(advert->Object()) &&
               advert->Get<engine::CanvasGroup>()->alpha > 0.99f;
    }
    void ExpectItToCome() {
        ASSERT_TRUE(loop.StepUntil(Advert, 5));
        Wait(kLate / 2);
        EXPECT_FALSE(IsSeen()) << "its pictures are not late";
        Wait(kLate / 2 + kComes);
        EXPECT_TRUE(IsSeen());
    }
    static void Tap(std::string_view button) { The<engine::Input>().Tap(TouchPlace(button)); }

    const LogWatch log{engine::LogLevel::Error};
    Stage stage{{.width = 540, .height = 960, .isSlow = true}};
    engine::Loop& loop = The<engine::Loop>();
};

}  // namespace

TEST_F(LatePicturesTest, AnAdvertForARewardPaysAndGoes) {
    const auto watching = The<AdController>().WatchRewardVideoAd("test");
    ExpectItToCome();
    loop.SetPaused(true);  // he looks at a message
    loop.SetPaused(false);
    Wait(kLasts);
    EXPECT_EQ(watching.Get(), AdResult::Sucess);
    Tap("claim_btn");
}

TEST_F(LatePicturesTest, OneThatHeClosesGoes) {
    const auto watching = The<AdController>().WatchRewardVideoAd("test");
    ExpectItToCome();
    Tap("close_btn");
    Wait(1);
    EXPECT_EQ(watching.Get(), AdResult::Closed);
}

TEST_F(LatePicturesTest, OneWithoutARewardGoesByItself) {
    const auto showing = The<AdController>().Ready2ShowInterstitial("test");
    ExpectItToCome();
    Wait(kLasts);
    EXPECT_TRUE(showing.Get());
}

TEST_F(LatePicturesTest, TheBackKeyNeedNotWaitForThePictures) {
    const auto showing = The<AdController>().Ready2ShowInterstitial("test");
    ASSERT_TRUE(loop.StepUntil(Advert, 5));
    Wait(0.2f);
    The<engine::Input>().Press(engine::Key::Back);
    Wait(0.1f);
    EXPECT_FALSE(Advert());
}

TEST_F(LatePicturesTest, NobodyStopsThePointerOfAWonLevelUnseen) {
    const int before = Taplo::PlayerPrefsData::GetDiamond();
    loop.Await(stage.Open(Taplo::UIFinish::Path, R"(["test", {"Diamond": 500}])"));
    Wait(kLate / 2);
    The<engine::Input>().Press(engine::Key::Back);
    EXPECT_EQ(Taplo::PlayerPrefsData::GetDiamond(), before);
    Wait(kLate / 2 + kComes);
    The<engine::Input>().Press(engine::Key::Back);
    EXPECT_GE(Taplo::PlayerPrefsData::GetDiamond(), before + 3 * 500);
}

TEST_F(LatePicturesTest, ThePageBelowGetsWhatWasPromised) {
    const auto opening = stage.Open(Taplo::UIDoubleAward::Path, R"(["test", {"Diamond": 500}])");
    loop.Await(opening);
    Wait(kLate + 1);
    const int before = Taplo::PlayerPrefsData::GetDiamond();
    Tap("ad_btn");
    ExpectItToCome();
    Wait(kLasts);
    Tap("claim_btn");
    Wait(4);
    EXPECT_EQ(Taplo::PlayerPrefsData::GetDiamond(), before + 1000);
}

}  // namespace workbench
