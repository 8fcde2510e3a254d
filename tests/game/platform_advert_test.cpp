// Guards what pages build on: whatever an advert does, its reward comes once or not at all, and no page stays locked.
#include "game/platform/ads/AdController.h"
#include "game/platform/ads/WatchAdvert.h"
#include "game/ui/page/Bind.h"
#include "game/ui/page/TipLayer.h"
#include "game/ui/widgets/Button.h"
#include "tests/engine/LogWatch.h"
#include "tests/game/PageStage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {

// A page whose button pays for an advert.
struct UIAdTest : PageBase {
    void OnCreate() override {
        static constexpr Elements kElements{Element<&UIAdTest::adBtn, &UIAdTest::OnAdBtn>("ad_btn")};
        Bind(*this, kElements);
    }
    Task<> OnAdBtn() {
        ++taps;
        if (co_await WatchAdvert(*this, "test")) ++rewards;
    }
    Ref<Button> adBtn;
    static inline int taps = 0, rewards = 0;
};
static const auto type = engine::Describe<UIAdTest>("UIAdTest").Is<PageBase>();

namespace {

using enum AdEvent::Step;

class AdvertTest : public PageStage {
protected:
    AdvertTest() {
        WritePage("Ad",
                  "Ad anchor=stretch\n"
                  "  + Canvas order=200\n"
                  "  + UIAdTest _isPopup _isCached\n"
                  "  ad_btn size=600x150\n"
                  "    + TouchArea\n");
        WritePage("Common/TipLayer", "TipLayer anchor=stretch\n  + Canvas order=800\n  + PageBase\n");
        UIAdTest::taps = UIAdTest::rewards = 0;
        page = Open("Ad");
        Steps(0.1f);
    }
    void Tap() {
        input.Tap(Pixel(0, 0));
        Steps(0.1f);
    }
    bool IsTold() {
        loop.WaitForLoads();
        Steps(0.1f);
        PageBase* tip = Dador::GetPage(TipLayer::Path);
        if (tip) tip->Close();
        return tip;
    }

    ScriptedAds ads;
    PageBase* page;
};

}  // namespace

TEST_F(AdvertTest, WhateverTheAdvertDoesThePageGetsWhatItPromisedAndAnswersAgain) {
    struct Case {
        const char* what;
        std::vector<AdEvent::Step> steps;
        int rewards;
        bool isTold;
    };
    for (const Case& each : {
             Case{"watched", {Displayed, Rewarded, Hidden}, 1, false},
             Case{"closed early", {Displayed, Hidden}, 0, false},
             Case{"rewarded as it closes", {Displayed, Hidden, Rewarded}, 1, false},
             Case{"not shown", {DisplayFailed}, 0, true},
             Case{"answers twice", {Rewarded, Hidden, Rewarded, Hidden}, 1, false},
             Case{"answers both ways", {Rewarded, DisplayFailed, Hidden}, 1, false},
             Case{"never answers", {}, 0, true},
             Case{"shows and never answers", {Displayed}, 0, true},
         }) {
        SCOPED_TRACE(each.what);
        UIAdTest::taps = UIAdTest::rewards = 0;
        Tap();
        Tap();
        EXPECT_EQ(UIAdTest::taps, 1) << "the page is locked";
        for (auto step : each.steps) ads.Tell(step);
        Steps(6);
        EXPECT_EQ(UIAdTest::rewards, each.rewards);
        EXPECT_EQ(IsTold(), each.isTold);
        Tap();
        EXPECT_EQ(UIAdTest::taps, 2) << "the page answers again";
        ads.Tell(Hidden);
        Steps(0.1f);
    }
}

TEST_F(AdvertTest, WithoutAnAdvertThePlayerIsTold) {
    for (bool* failure : {&ads.isReady, &ads.isBroken}) {
        const LogWatch log;
        *failure = !*failure;
        Tap();
        EXPECT_TRUE(IsTold());
        Tap();
        EXPECT_TRUE(IsTold()) << "the page still answers";
        *failure = !*failure;
    }
    EXPECT_EQ(UIAdTest::rewards, 0);
}

TEST_F(AdvertTest, TheWaitIsAsLongAsTheAdvert) {
    Tap();
    ads.isCovering = true;
    Steps(60);
    EXPECT_EQ(ads.hides, 0);
    ads.isCovering = false;
    Steps(4);
    ads.Tell(Rewarded);
    Steps(0.1f);
    EXPECT_EQ(UIAdTest::rewards, 1);
}

TEST_F(AdvertTest, EachRequestHasItsOwnOutcome) {
    auto& controller = AdController::Instance();
    const auto first = controller.ShowRewardVideoAd("first");
    const auto second = controller.ShowRewardVideoAd("second");
    EXPECT_FALSE(second.Get()) << "there is one on screen";
    Steps(6);
    EXPECT_FALSE(first.Get());
    EXPECT_EQ(ads.hides, 1) << "it must not come any more";

    const auto third = controller.ShowRewardVideoAd("third");
    ads.Tell(Rewarded, ads.requests.front().number);
    ads.Tell(Hidden, ads.requests.front().number);
    Steps(1);
    EXPECT_TRUE(third.IsPending());
    ads.Tell(Rewarded);
    Steps(0.1f);
    EXPECT_TRUE(third.Get());
}

TEST_F(AdvertTest, APageThatClosesMeanwhileIsNotLockedWhenItComesBack) {
    Tap();
    page->Close();
    Steps(0.1f);
    page = Open("Ad");
    ads.Tell(Hidden);
    Steps(0.1f);
    Tap();
    EXPECT_EQ(UIAdTest::taps, 2);
}

}  // namespace Taplo
