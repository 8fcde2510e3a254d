// Guards that the first level shows how to play, and never holds anybody up.
#include <gtest/gtest.h>

#include "engine/draw/Text.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/framework/core/LoadHooks.h"
#include "game/tilematch/UITutorial.h"
#include "game/ui/widgets/GuideMask.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/BoardStage.h"

namespace Taplo {

class TutorialTest : public BoardStage {
protected:
    TutorialTest() {
        LoadHook::RunAll(LoadMoment::BeforeFirstScene);
        folder.Write("Dador/Cfgs/I18NCfg.texts", "");
        TakePage(UITutorial::Path);
        WritePage("Notice", "Notice stretch\n  + Canvas order=200\n  + PageBase _isPopup\n");
        WriteMap(1, 3, 1);
        Begin();
    }
    ~TutorialTest() override { SoundHelper::Instance = {}; }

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
        for (int i = 0; i < 3; ++i) Tap("next_btn");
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
    board->UndoRecord();
    Steps(1);
    ExpectWindowOver(3);

    screen.Resize(1080, 2400);
    Steps(0.1f);
    ExpectWindowOver(3);

    PageBase* notice = Open("Notice");
    Steps(0.1f);
    EXPECT_FALSE(Page()->IsShown());
    notice->Close();
    Steps(1);
    ExpectWindowOver(3);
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

}  // namespace Taplo
