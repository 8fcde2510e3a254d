// The player's program.
#include <cstdio>
#include <exception>

#include "engine/platform/Device.h"
#include "game/app/Game.h"

int main() {
    engine::AppSettings settings;
    settings.window.title = "Plumora";
    settings.assetFolder = Taplo::Game::AssetFolder();
    settings.saveFolder = engine::device::SaveFolder("Plumora");
    try {
        Taplo::Game(settings).App().Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "Plumora cannot start: %s\n", error.what());
        return 1;
    }
}
