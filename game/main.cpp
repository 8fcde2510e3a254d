// The player's program.
#include <exception>

#include "engine/platform/Device.h"
#include "game/app/Game.h"

int main() {
    try {
        engine::AppSettings settings;
        settings.window.title = "Plumora";
        settings.assetFolder = Taplo::Game::AssetFolder();
        settings.saveFolder = engine::device::SaveFolder("Plumora");
        Taplo::Game game(settings);
        game.OpenFirstScene();
        game.App().Run();
    } catch (const std::exception& error) {
        engine::device::Tell("Plumora cannot start", error.what());
        return 1;
    }
}
