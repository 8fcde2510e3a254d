#include <cstdlib>
#include <filesystem>

#include "engine/loop/Loop.h"
#include "game/app/GameLaunch.h"
#include "game/app/UILoading.h"
#include "game/framework/core/Dador.h"
#include "tools/workbench/Commands.h"

namespace workbench {

Stage::Stage(int width, int height, std::uint64_t seed) {
    std::string folder = (std::filesystem::temp_directory_path() / "plumora-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder can be made");
    saveFolder = folder;

    engine::AppSettings settings;
    settings.window = {.title = "Plumora", .width = width, .height = height, .isVisible = false};
    settings.assetFolder = Taplo::Game::AssetFolder();
    settings.saveFolder = saveFolder;
    settings.isSimulated = true;
    settings.startTime = 1767261600;  // a morning on the first of January 2026
    settings.seed = seed;
    game = std::make_unique<Taplo::Game>(settings);
}

Stage::~Stage() {
    game.reset();
    std::error_code ignored;
    std::filesystem::remove_all(saveFolder, ignored);
}

void Stage::WaitForGame() {
    const bool isReady = engine::The<engine::Loop>().StepUntil([] {
        return Taplo::Common::MonoSingleton<Taplo::GameLaunch>::IsHasInstance() && Taplo::GameLaunch::Instance().HasInitGame() &&
               !Taplo::Dador::GetPage(Taplo::UILoading::Path);
    });
    if (!isReady) throw std::runtime_error("the game does not start");
}

}  // namespace workbench
