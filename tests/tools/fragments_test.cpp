// Guards the collection with its real pages and pictures.
#include <gtest/gtest.h>

#include "engine/draw/Sprite.h"
#include "game/minigames/fragments/UIFragment.h"
#include "game/minigames/fragments/UIFragmentAward.h"
#include "game/minigames/fragments/UIFragmentDailyAward.h"
#include "game/ui/guides/GuidePage.h"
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

}  // namespace workbench
