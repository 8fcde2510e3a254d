// Guards that the game pauses over a board and nowhere else: between two boards the player would find another level's number.
#include <functional>

#include <gtest/gtest.h>

#include "engine/ui/Input.h"
#include "game/data/TileMatchGameData.h"
#include "game/framework/events/EventKeys.h"
#include "game/tilematch/BoardManager.h"
#include "game/tilematch/UIFinish.h"
#include "game/tilematch/UILose.h"
#include "game/tilematch/UIPause.h"
#include "game/ui/Dador.h"
#include "tools/workbench/Player.h"
#include "tools/workbench/Stage.h"

namespace workbench {
namespace {

using engine::The;
using Taplo::BoardState;
using Taplo::Dador;

class PauseBetweenBoardsTest : public testing::Test, public engine::Tracked {
protected:
    PauseBetweenBoardsTest() {
        stage.WaitForGame();
        Dador::Subscribe(Taplo::EventKeys::OnNewGame, Taplo::Bind<&PauseBetweenBoardsTest::OnNewGame>(this));
    }
    void OnNewGame() { ++dealt; }

    void PlayTo(BoardState end, const char* outcome) {
        ASSERT_TRUE(The<engine::Loop>().StepUntil(ReadyBoard));
        for (const Taplo::TileId tile : PicksTo(end, *ReadyBoard())) {
            PickTile(tile);
            Rest(0.25f);
        }
        ASSERT_TRUE(The<engine::Loop>().StepUntil([&] { return Dador::GetPage(outcome) != nullptr; }));
        Rest(3);
    }
    static void Rest(float seconds) {
        The<engine::Loop>().StepUntil([] { return false; }, seconds);
    }
    static void Tap(const char* element) { The<engine::Input>().Tap(TouchPlace(element)); }

    Stage stage;
    int dealt = 0;
};

}  // namespace

TEST_F(PauseBetweenBoardsTest, NothingPausesUntilTheNextOneLiesThere) {
    const struct {
        const char* way;
        std::function<void()> leave;  // the board
    } ways[]{
        {"won", [&] { PlayTo(BoardState::Won, Taplo::UIFinish::Path), Tap("adClaim_btn"); }},
        {"lost", [&] { PlayTo(BoardState::Lost, Taplo::UILose::Path), Tap("restart_btn"); }},
        {"begun anew",
         [&] {
             The<engine::Loop>().StepUntil(ReadyBoard);
             The<engine::Input>().Press(engine::Key::Back);
             Rest(1);
             Tap("restart_btn");
         }},
    };
    for (const auto& [way, leave] : ways) {
        SCOPED_TRACE(way);
        leave();
        ASSERT_FALSE(HasFatalFailure());
        dealt = 0;
        for (int frame = 0; dealt == 0 || !ReadyBoard(); ++frame) {
            ASSERT_LT(frame, 1000);
            if (!The<Taplo::PageManager>().TopPage()) The<engine::Input>().Press(engine::Key::Back);
            Rest(1 / 60.0f);
            const auto* page = dynamic_cast<Taplo::UIPause*>(Dador::GetPage(Taplo::UIPause::Path));
            ASSERT_FALSE(page && !page->IsLeaving()) << "after " << frame << " frames";
        }
        The<engine::Input>().Press(engine::Key::Back);
        Rest(1);
        ASSERT_TRUE(Dador::GetPage(Taplo::UIPause::Path));
        EXPECT_TRUE(Dador::GetPage(Taplo::UIPause::Path)->Object().Find("root_node/restart_btn")->IsActive());
        The<engine::Input>().Press(engine::Key::Back);
        Rest(1);
    }
}

// The last tile lies beside the page while that goes.
TEST_F(PauseBetweenBoardsTest, WhoStartsAgainWinsNothingMeanwhile) {
    auto& data = *Taplo::DataBase::InUse<Taplo::TileMatchGameData>();
    for (const int level : {1, 2}) {  // the second one asks first
        SCOPED_TRACE(level);
        data.CurLv = level;
        The<Taplo::BoardManager>().StartNewGame();
        ASSERT_TRUE(The<engine::Loop>().StepUntil(ReadyBoard));
        auto picks = PicksTo(BoardState::Won, *ReadyBoard());
        const Taplo::TileId last = picks.back();
        picks.pop_back();
        for (const Taplo::TileId tile : picks) {
            PickTile(tile);
            Rest(0.25f);
        }
        The<engine::Input>().Press(engine::Key::Back);
        for (int page = 0; page < level; ++page) {
            Rest(2);
            Tap("restart_btn");
        }
        Rest(0.2f);
        The<engine::Input>().TapObject(The<Taplo::BoardManager>().Tile(last)->Object());
        Rest(3);
        EXPECT_EQ(data.CurLv, level);
        EXPECT_EQ(ReadyBoard()->TilesGone(), 0);
    }
}

// The button of the pause lies beside its panel, too.
TEST_F(PauseBetweenBoardsTest, ATapBesideThePanelGoesOnUnlessItIsTheSecondOfTwo) {
    ASSERT_TRUE(The<engine::Loop>().StepUntil(ReadyBoard));
    const engine::Vec2 button = TouchPlace("panLv_tr");
    const auto isPausedAfterTap = [&] {
        The<engine::Input>().Tap(button);
        Rest(0.7f);
        return Dador::GetPage(Taplo::UIPause::Path) != nullptr;
    };
    EXPECT_TRUE(isPausedAfterTap());
    EXPECT_TRUE(isPausedAfterTap()) << "whoever taps twice wants one thing";
    Rest(0.5f);
    EXPECT_FALSE(isPausedAfterTap());
}

}  // namespace workbench
