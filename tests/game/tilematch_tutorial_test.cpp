// Guards that the first level shows how to play, and never holds anybody up.
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/draw/Text.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/framework/core/LoadHooks.h"
#include "game/framework/events/EventKeys.h"
#include "game/framework/util/PrefsUtil.h"
#include "game/guides/GuideMask.h"
#include "game/guides/TutorialManager.h"
#include "game/guides/UITutorial.h"
#include "game/guides/UITutorialFinish.h"
#include "game/guides/UITutorialFragmentEnter.h"
#include "game/guides/UITutorialSuitcaseProgress.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/AnalyticsWatch.h"
#include "tests/game/BoardStage.h"

namespace Taplo {

class TutorialTest : public BoardStage {
protected:
    TutorialTest() {
        LoadHook::RunAll(LoadMoment::BeforeFirstScene);
        folder.Write("Dador/Cfgs/I18NCfg.texts", "");
        TakePage(UITutorial::Path);
        TakePage(UITutorialFinish::Path);
        WritePage("Notice", "Notice stretch\n  + Canvas order=200\n  + PageBase _isPopup\n");
        WriteMap(1, 3, 1);
        Begin();
    }
    ~TutorialTest() override { The<SoundHelper>() = {}; }

    void Begin() {
        PlayerPrefsData::SetTutorial(true);
        StartLevel(1);
        WaitForPage();
    }
    void WaitForPage() {
        ASSERT_TRUE(loop.StepUntil([&] { return Page(); }));
        Steps(1);
    }
    PageBase* Page() { return Dador::GetPage(UITutorial::Path); }
    bool Tap(const char* button) { return input.TapObject(*Page()->Object().Find(button)); }
    int TilesInTray() { return board->Rules()->Tray().Count(); }
    void ExpectWindowOver(TileId tile) {
        const engine::SceneObject& window = scene.FindAll<GuideMask>().front()->Object();
        EXPECT_LT((window.WorldPosition() - board->Tile(tile)->Object().WorldPosition()).Length(), 1);
        EXPECT_GT(window.Rect()->Size().x, 100);
    }

    engine::TextPainter texts{TextFontFolder()};
};

TEST_F(TutorialTest, ThePlayerPicksThreeAlike) {
    for (TileId tile : {3, 7, 5}) {
        SCOPED_TRACE(tile);
        ASSERT_TRUE(Page());
        ExpectWindowOver(tile);
        EXPECT_FALSE(Touch(0));  // lies in the dark
        const int before = TilesInTray();
        for (int i = 0; i < 10; ++i) {
            input.Tap({300, 1700});  // a tap anywhere goes on, once he could see what it is about
            Steps(0.02f);
        }
        EXPECT_FALSE(board->Rules()->IsOnBoard(tile));
        EXPECT_LE(TilesInTray(), before + 1);
        Steps(1);
    }
    EXPECT_FALSE(Page());
    EXPECT_EQ(board->Rules()->TilesLeft(), 6);
    EXPECT_TRUE(Touch(0));
    StartLevel(1);
    Steps(1);
    EXPECT_FALSE(Page());  // once is enough
}

TEST_F(TutorialTest, WhoeverPicksTheTileBeforeTheGuideComesIsShownTheNextOne) {
    Tap("close_btn");
    Steps(1);
    struct : engine::Tracked {
        BoardManager* board;
        void Pick() { board->Pick(*board->Tile(3)); }
    } player;
    player.board = board;
    Dador::Subscribe(EventKeys::EventPopUIShow, Bind<&decltype(player)::Pick>(&player));
    Begin();
    ExpectWindowOver(7);
}

TEST_F(TutorialTest, WhoeverHasDoneItAllIsToldSo) {
    AnalyticsWatch analytics;
    for (int i = 0; i < 3; ++i) {
        Tap("next_btn");
        Steps(1);
    }
    const auto page = [] { return Dador::GetPage(UITutorialFinish::Path); };
    EXPECT_FALSE(page()) << "three alike are still vanishing";
    ASSERT_TRUE(loop.StepUntil(page));
    EXPECT_FALSE(model.IsRunning());
    Steps(0.3f);
    input.Tap({300, 1700});
    Steps(0.4f);
    ASSERT_TRUE(page()) << "nobody can have read it yet";
    input.Tap({540, 900});  // on the words
    Steps(0.5f);
    EXPECT_FALSE(page());
    EXPECT_TRUE(model.IsRunning());

    const auto reports = [&] { return std::ranges::count(analytics.events, "GameGuide guide_step=10 item_step=0"); };
    EXPECT_EQ(PlayerPrefsData::GetGameGuideStep(), 10);
    EXPECT_EQ(reports(), 1);
    PlayerPrefsData::SetGameGuideStep(12);
    Open(UITutorialFinish::Path);
    Steps(1);
    EXPECT_EQ(PlayerPrefsData::GetGameGuideStep(), 12);
    EXPECT_EQ(reports(), 1);
}

TEST_F(TutorialTest, WhoeverKnowsTheGameEndsIt) {
    const std::function<void()> ways[] = {
        [&] { Tap("close_btn"); },
        [&] { input.Press(engine::Key::Back); },
    };
    for (const auto& end : ways) {
        ASSERT_TRUE(Page());
        Tap("next_btn");
        Steps(0.1f);
        end();
        Tap("next_btn");  // too late
        Steps(1);
        EXPECT_FALSE(Page());
        EXPECT_EQ(TilesInTray(), 1);
        EXPECT_TRUE(Touch(0));
        EXPECT_TRUE(model.IsRunning());
        Begin();
    }
}

TEST_F(TutorialTest, ItFollowsWhatHappensMeanwhile) {
    Tap("next_btn");
    Steps(1);
    ExpectWindowOver(7);
    screen.Resize(1080, 2400);
    Steps(0.1f);
    ExpectWindowOver(7);

    PageBase* notice = Open("Notice");
    Steps(0.1f);
    EXPECT_FALSE(Page()->IsShown());
    notice->Close();
    Steps(1);
    ExpectWindowOver(7);
    EXPECT_TRUE(Tap("next_btn"));

    StartLevel(1);
    EXPECT_FALSE(Page());
    EXPECT_TRUE(Touch(0));
}

// Left between the gift and the tutorial, or before its page could come: the next board begins with it.
TEST_F(TutorialTest, ItComesAfterTheGiftAndOnlyOnTheFirstLevel) {
    Tap("close_btn");
    Steps(1);
    PlayerPrefsData::SetTutorial(true);
    StartLevel(2);
    Dador::Publish(EventKeys::EventTutorial);
    Steps(1);
    EXPECT_FALSE(Page());
    EXPECT_TRUE(PlayerPrefsData::GetTutorial());
    PlayerPrefsData::SetTutorial(false);
    StartLevel(1);
    PlayerPrefsData::SetTutorial(true);
    Dador::Publish(EventKeys::EventTutorial);
    WaitForPage();
    EXPECT_FALSE(PlayerPrefsData::GetTutorial());
}

TEST_F(TutorialTest, WhoeverHasSeenAGuideBeforeIsSparedThisOne) {
    Tap("close_btn");
    Steps(1);
    PlayerPrefsData::SetTutorial(true);
    PrefsUtil::SetInt("TutorialStep", 1);
    Dador::Publish(EventKeys::EventTutorial);
    Steps(1);
    EXPECT_FALSE(Page());
    EXPECT_FALSE(PlayerPrefsData::GetTutorial());
}

// The two that point at one button: a tap on it or beside it goes on, and the next time they come anew.
TEST_F(TutorialTest, AGuideToAButtonLiesOverItUntilItIsTapped) {
    board->StartNewGame();
    auto& button = MakeTouchable("button", {200, 300}, {200, 100});
    auto& guides = The<TutorialManager>();
    std::string answers;
    AnalyticsWatch analytics;
    const float diagonal = engine::Vec2(200, 100).Length();
    const struct {
        const char* path;
        engine::Vec2 window;
        std::function<void()> show;
    } kinds[] = {
        {UITutorialSuitcaseProgress::Path,
         {180, 90},
         [&] { guides.ShowSuitcaseProgress(button, [&] { answers += "seen "; }).Forget(); }},
        {UITutorialFragmentEnter::Path,
         {diagonal, diagonal},
         [&] { guides.ShowFragmentEnter(button, [&](bool goesOn) { answers += goesOn ? "on " : "ended "; }).Forget(); }},
    };
    for (const auto& kind : kinds) {
        SCOPED_TRACE(kind.path);
        TakePage(kind.path);
        const std::function<void()> ends[] = {
            [&] { input.Tap(Pixel(200, 300)); },
            [&] { input.Tap(Pixel(-300, 300)); },
            [&] { input.Press(engine::Key::Back); },
        };
        for (const auto& end : ends) {
            kind.show();
            ASSERT_TRUE(loop.StepUntil([&] { return Dador::GetPage(kind.path) != nullptr; }));
            const engine::SceneObject& page = Dador::GetPage(kind.path)->Object();
            Steps(0.8f);
            for (const float x : {200.0f, -300.0f}) input.Tap(Pixel(x, 300));
            EXPECT_FALSE(Dador::GetPage(kind.path)->IsLeaving()) << "nobody can have seen it yet";
            Steps(0.1f);
            EXPECT_FALSE(model.IsRunning());
            EXPECT_LT((page.Find("mask_tr")->Rect()->Size() - kind.window).Length(), 0.01f);
            EXPECT_EQ(page.Find("next_btn")->Rect()->Size(), engine::Vec2(200, 100));
            for (int i = 0; i < 3; ++i) end();
            Steps(0.5f);
            ASSERT_FALSE(Dador::GetPage(kind.path));
        }
    }
    EXPECT_EQ(answers, "seen on ended ended ");
    EXPECT_EQ(analytics.events,
              (std::vector<std::string>{"button_click button_id=guideOpenFragmentBtn button_scene=FragmentGuide",
                                        "button_click button_id=guideCancelFragmentBtn button_scene=FragmentGuide",
                                        "button_click button_id=guideCancelFragmentBtn button_scene=FragmentGuide"}));
}

TEST_F(TutorialTest, AGuideDoesNotPointThroughAPageThatCameWithIt) {
    auto& button = MakeTouchable("button", {200, 300}, {200, 100});
    bool wasAnswered = false;
    TakePage(UITutorialFragmentEnter::Path);
    WritePage("Game", "Game stretch\n  + Canvas order=200\n  + PageBase\n");
    Dador::OpenPageAndForget("Game");
    The<TutorialManager>().ShowFragmentEnter(button, [&](bool goesOn) { wasAnswered = !goesOn; }).Forget();
    Steps(1);
    EXPECT_FALSE(Dador::GetPage(UITutorialFragmentEnter::Path));
    EXPECT_TRUE(wasAnswered);
}

// The window stays over the real thing, and whoever looks at something that has gone is let go.
TEST_F(TutorialTest, AGuideFollowsItsTargetAndEndsWithIt) {
    Tap("close_btn");
    Steps(1);
    TakePage(UITutorialFragmentEnter::Path);
    WritePage("Advert", "Advert stretch\n  + Canvas order=900\n  + PageBase _isPopup _isStackPopup=no\n");
    const auto guide = [] { return Dador::GetPage(UITutorialFragmentEnter::Path); };
    const std::function<void(engine::SceneObject&)> ends[] = {
        [](auto& target) { target.Destroy(); },
        [](auto& target) { target.SetActive(false); },
        [](auto& target) { target.Parent()->SetActive(false); },
    };
    for (const auto& end : ends) {
        auto& row = MakeRect("row", {}, {1000, 100});
        auto& button = MakeTouchable("button", {200, 300}, {100, 100}, &row);
        int answers = 0;
        The<TutorialManager>().ShowFragmentEnter(button, [&](bool goesOn) { answers += goesOn ? 100 : 1; }).Forget();
        ASSERT_TRUE(loop.StepUntil(guide));
        const auto expectOver = [&] {
            Steps(0.5f);
            for (const char* part : {"mask_tr", "next_btn"})
                EXPECT_LT((guide()->Object().Find(part)->WorldPosition() - button.WorldPosition()).Length(), 0.1f) << part;
        };
        expectOver();
        button.Rect()->SetAnchoredPosition({-300, -500});
        expectOver();
        for (const engine::Vec2 size : {engine::Vec2{1080, 2520}, {1920, 1080}, {1080, 1920}}) {
            screen.Resize(int(size.x), int(size.y));
            expectOver();
        }
        PageBase* advert = Open("Advert");
        Steps(1);
        advert->Close();
        expectOver();
        EXPECT_EQ(answers, 0);

        end(button);
        Steps(1);
        EXPECT_FALSE(guide());
        EXPECT_EQ(answers, 1);
        EXPECT_TRUE(model.IsRunning());
        row.Destroy();
    }
}

TEST_F(TutorialTest, AGuideWithoutHandVeilOrWordsStillWaits) {
    auto& guides = The<TutorialManager>();
    bool wasAnswered = false, isHidden = false;
    guides.ShowTutorial(board->Tile(0)->Object(), "", [&](bool) { wasAnswered = true; }, false, false).Forget();
    Steps(1);
    for (const char* part : {"mask_tr/hand_spine", "tip_node"}) EXPECT_FALSE(Page()->Object().Find(part)->IsActive()) << part;
    EXPECT_FALSE(Page()->Object().Find("mask_tr")->Get<GuideMask>()->IsActive());
    Tap("next_btn");
    EXPECT_TRUE(wasAnswered);
    EXPECT_TRUE(Page()) << "whoever asked for it hides it";
    guides.HideTutorial([&] { isHidden = true; });
    EXPECT_TRUE(isHidden);
    Steps(0.5f);
    EXPECT_FALSE(Page());
}

}  // namespace Taplo
