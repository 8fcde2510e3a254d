// Guards that players are asked to rate the game rarely, and that every rating reaches the store.
#include "engine/draw/Text.h"
#include "game/framework/core/LoadHooks.h"
#include "game/framework/time/DaySystem.h"
#include "game/platform/review/ReviewMgr.h"
#include "game/platform/review/ReviewService.h"
#include "game/platform/review/UIReview.h"
#include "game/ui/page/TipLayer.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/LocaleStage.h"

namespace Taplo {
namespace {

struct ScriptedReview : ReviewService {
    bool HasStore() const override { return hasStore; }
    Task<bool> RequestReview() override {
        co_await engine::Delay(0.5f);
        co_return hasCard;
    }
    Task<> LaunchReview() override {
        ++shown;
        co_return;
    }
    bool hasStore = true, hasCard = true;
    int shown = 0;
};

struct ReviewTest : LocaleStage {
    ReviewTest() {
        LoadHook::RunAll(LoadMoment::BeforeFirstScene);
        TakePage(UIReview::Path);
        TakePage(std::string(TipLayer::Path));
    }
    bool ShowsAfterWin(int level) {
        const bool isDue = ReviewMgr::ShowAfterWin(level);
        Steps(1);
        return isDue;
    }
    engine::TextPainter texts{TextFontFolder()};
    ScriptedReview reviews;
};

TEST_F(ReviewTest, TheCardComesAtMostOnceADayAndNotToBeginners) {
    EXPECT_FALSE(ShowsAfterWin(9));
    EXPECT_TRUE(ShowsAfterWin(10));
    EXPECT_FALSE(ShowsAfterWin(11));
    EXPECT_EQ(reviews.shown, 1);

    The<DaySystem>().OnNewDay();
    reviews.hasCard = false;
    EXPECT_TRUE(ShowsAfterWin(12)) << "the game goes on when the store has none to show";
    EXPECT_EQ(reviews.shown, 1);

    The<DaySystem>().OnNewDay();
    reviews.hasStore = false;
    EXPECT_FALSE(ShowsAfterWin(13));
}

TEST_F(ReviewTest, AnyRatingGoesOnToTheStoreOnceAndForGood) {
    const Ref<UIReview> page = Open<UIReview>(UIReview::Path);
    Steps(1);
    const auto star = [&](int number) -> engine::SceneObject& {
        return *page->Object().Find("root_node/star_row")->Children()[std::size_t(number) - 1];
    };
    const auto lit = [&] {
        int count = 0;
        while (count < 5 && star(count + 1).Find("starIcon")->IsActive()) ++count;
        return count;
    };
    engine::SceneObject& rate = *page->Object().Find("root_node/determine_btn");
    input.TapObject(rate);
    loop.WaitForLoads();
    Steps(0.1f);
    EXPECT_FALSE(page->IsLeaving()) << "no star was chosen";
    EXPECT_FALSE(ReviewMgr::IsReviewFinished());
    Dador::GetPage(TipLayer::Path)->Close();

    for (const int number : {5, 2, 3, 1}) {
        input.TapObject(star(number));
        Steps(0.2f);
        EXPECT_EQ(lit(), number);
    }
    for (int tap = 0; tap < 3; ++tap) input.TapObject(rate);
    Steps(2);
    EXPECT_FALSE(page);
    EXPECT_EQ(reviews.shown, 1);
    EXPECT_FALSE(ReviewMgr::CanRate());
    EXPECT_FALSE(ShowsAfterWin(20));
}

}  // namespace
}  // namespace Taplo
