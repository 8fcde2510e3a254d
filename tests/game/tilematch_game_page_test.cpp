// Guards what stands around the board: it pays what it shows, once, and nobody loses time that he could not play.
#include "engine/draw/Text.h"
#include "game/data/PlayerPrefsData.h"
#include "game/tilematch/StarBar.h"
#include "game/tilematch/UITileGame.h"
#include "game/ui/widgets/Button.h"
#include "tests/engine/AllocationCounter.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/BoardStage.h"

namespace Taplo {
namespace {

using Wallet = PlayerPrefsData;

class GamePageTest : public BoardStage {
protected:
    GamePageTest() {
        folder.Write("text.styles", ReadAsset("styles/text.styles"));
        for (const char* path : {UITileGame::Path, "Kit/SmallButton", "Kit/AdBadge", "Fragment/FragmentEnterBtn",
                                 "Fragment/FragmentDailyBtn", "Common/TipLayer"})
            TakePage(path);
        WritePage("Above", "Above stretch\n  + Canvas order=200\n  + PageBase _isPopup\n");
        Wallet::SetBonusStatus(true);
        page = Open<UITileGame>(UITileGame::Path);
        StartLevel(20);
    }
    void Match(int triples) {
        for (int i = 0; i < triples; ++i) model.OnTileMatch(TileCategory::Normal, 1, 50);
        Steps(0.8f);
    }
    // The game was killed and starts again.
    void Restart() {
        store.Commit();
        model.Init();
        StartLevel(20);
    }

    engine::TextPainter texts{TextFontFolder()};
    UITileGame* page = nullptr;
};

TEST_F(GamePageTest, EightTriplesPayOneGiftHoweverOftenOneTaps) {
    Wallet::SetBonusStatus(false);
    Match(7);
    Button& veil = *page->Object().GetAllBelow<StarBar>().front()->mask;
    EXPECT_FALSE(veil.IsActiveSelf());
    Match(1);
    ASSERT_TRUE(veil.IsActiveSelf()) << "the first time it is explained";
    Restart();
    Steps(1);
    ASSERT_TRUE(veil.IsActiveSelf()) << "until somebody has read it";
    EXPECT_EQ(Wallet::GetDiamond(), 0);

    for (int tap = 0; tap < 20; ++tap) {
        input.TapObject(veil.Object());
        if (tap % 2) loop.Step(0.03f);
    }
    const int gift = Wallet::GetDiamond();
    EXPECT_GE(gift, 400);
    EXPECT_LE(gift, 800);
    EXPECT_TRUE(model.data->InBonusStatus());
    Match(20);
    Steps(30);
    EXPECT_FALSE(model.data->InBonusStatus());
    EXPECT_EQ(Wallet::GetDiamond(), gift) << "what is matched meanwhile does not fill it";

    Match(8);
    EXPECT_FALSE(veil.IsActiveSelf());
    EXPECT_GE(Wallet::GetDiamond(), gift + 400);
}

TEST_F(GamePageTest, BonusTimeRunsOnlyWhileTheLevelIsPlayed) {
    Match(8);
    Steps(5);
    const float left = model.data->BonusTime;
    EXPECT_NEAR(left, 25, 1);

    PageBase* above = Open("Above");
    Steps(40);
    above->Close();
    loop.Step(0);
    EXPECT_EQ(model.data->BonusTime, left) << "behind a page";
    model.SetLevelLost();
    Steps(40);
    EXPECT_EQ(model.data->BonusTime, left) << "while the player looks at a lost board";
    board->StartNewGame();
    ASSERT_TRUE(loop.StepUntil([&] { return !board->IsBusy(); }));
    EXPECT_NEAR(model.data->BonusTime, left, 0.05f) << "while the next one is dealt";
    model.data->Save();
    Restart();
    EXPECT_NEAR(model.data->BonusTime, left, 0.1f) << "while the game was closed";
    Steps(left + 1);
    EXPECT_FALSE(model.data->InBonusStatus());
}

TEST_F(GamePageTest, ABarThatFillsAtTheEndOfALevelWaitsForTheNextOne) {
    model.SetLevelWon();
    Match(8);
    Steps(3);
    EXPECT_FALSE(model.data->InBonusStatus());
    StartLevel(21);
    Steps(0.1f);
    EXPECT_NEAR(model.data->BonusTime, 30, 0.2f);
}

TEST_F(GamePageTest, SteadyFramesAllocateNothing) {
    Match(8);
    Steps(3);
    const AllocationCounter allocations;
    Steps(2);
    EXPECT_EQ(allocations.Count(), 0);
}

}  // namespace
}  // namespace Taplo
