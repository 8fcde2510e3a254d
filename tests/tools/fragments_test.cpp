// Guards the collection with its real pages and pictures.
#include <gtest/gtest.h>

#include "engine/draw/Sprite.h"
#include "game/data/TileMatchGameData.h"
#include "game/guides/UITutorialFragmentEnter.h"
#include "game/minigames/fragments/UIFragment.h"
#include "game/minigames/fragments/UIFragmentAward.h"
#include "game/minigames/fragments/UIFragmentDailyAward.h"
#include "game/tilematch/BoardManager.h"
#include "game/ui/Dador.h"
#include "tools/workbench/Player.h"
#include "tools/workbench/Stage.h"

namespace workbench {

TEST(CollectionTest, ItsPicturesAreLoadedOnlyWhileItIsOpen) {
    Stage stage;
    stage.WaitForGame();
    const auto run = [](float seconds) {
        for (; seconds > 0; seconds -= 0.05f) {
            engine::The<engine::Loop>().WaitForLoads();
            engine::The<engine::Loop>().Step(0.05f);
        }
    };
    const auto isLoaded = [] { return engine::FindSprite("Fragment/AtlasTexture/frag_0") != nullptr; };
    for (const char* path : {Taplo::UIFragmentDailyAward::Path, Taplo::UIFragmentAward::Path, Taplo::UIFragment::Path,
                             Taplo::UITutorialFragmentEnter::Path}) {
        SCOPED_TRACE(path);
        EXPECT_FALSE(isLoaded());
        const auto page = stage.Open(path, "[]");
        run(1);
        EXPECT_TRUE(isLoaded());
        for (int taps = 0; taps < 60 && CoveringPage(); ++taps) {
            LeadOn(*CoveringPage());
            run(0.3f);
        }
        run(2);
    }
    EXPECT_FALSE(isLoaded());
}

// The level's number rises with the last pick, while tiles still fly to the tray and the win is to come.
TEST(CollectionTest, ItsGuideWaitsForTheBoardAfterAWin) {
    Stage stage;
    stage.WaitForGame();
    Taplo::DataBase::InUse<Taplo::TileMatchGameData>()->CurLv = 2;
    engine::The<Taplo::BoardManager>().StartNewGame();
    auto& loop = engine::The<engine::Loop>();
    ASSERT_TRUE(loop.StepUntil(ReadyBoard));
    for (const Taplo::TileId tile : PicksTo(Taplo::BoardState::Won, *ReadyBoard())) {
        PickTile(tile);
        loop.Step(0.25f);
    }
    const auto isGuided = [] { return Taplo::Dador::GetPage(Taplo::UITutorialFragmentEnter::Path) != nullptr; };
    ASSERT_TRUE(loop.StepUntil([&] { return isGuided() || Taplo::Dador::GetPage("TileMatchGame/UIFinish"); }));
    EXPECT_FALSE(isGuided());
    EXPECT_TRUE(loop.StepUntil([&] {
        if (const auto* page = CoveringPage(); page && !isGuided()) LeadOn(*page);
        return isGuided();
    }));
    EXPECT_TRUE(ReadyBoard());
}

TEST(CollectionTest, ItsGuideDoesNotPointAtPraiseForAQuickPlayer) {
    Stage stage;
    stage.WaitForGame();
    auto& data = *Taplo::DataBase::InUse<Taplo::TileMatchGameData>();
    data.CurLv = 3;
    engine::The<Taplo::BoardManager>().StartNewGame();
    auto& loop = engine::The<engine::Loop>();
    ASSERT_TRUE(loop.StepUntil(ReadyBoard));
    for (const Taplo::TileId tile : PicksTo(Taplo::BoardState::Won, *ReadyBoard())) {
        if (data.CurScore > 0) break;
        PickTile(tile);
        loop.Step(0.05f);
    }
    ASSERT_GT(data.CurScore, 0);
    const auto isGuided = [] { return Taplo::Dador::GetPage(Taplo::UITutorialFragmentEnter::Path) != nullptr; };
    EXPECT_FALSE(loop.StepUntil(isGuided, 60));
}

}  // namespace workbench
