#include "game/app/Game.h"

#include <cstdlib>
#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "game/framework/core/Dador.h"
#include "game/framework/core/LoadHooks.h"

namespace Taplo {

namespace {

Task<> LoadFirstScene() {
    auto scene = co_await The<engine::Assets>().Load<engine::Template>("GameScene/Main");
    if (!scene) throw std::runtime_error("the first scene is missing: the assets have not been built");
    The<engine::Scene>().Load(*scene);
    LoadHook::RunAll(LoadMoment::AfterFirstScene);
}

}  // namespace

Game::Game(const engine::AppSettings& settings) : _app(settings) {
    RegisterFrameworkAssets(The<engine::Assets>());
    LoadHook::RunAll(LoadMoment::BeforeFirstScene);
    LoadFirstScene().Forget();
}

Game::~Game() {
    The<engine::Scene>().Unload();
    Dador::Shutdown();
}

std::string Game::AssetFolder() {
    if (const char* folder = std::getenv("PLUMORA_ASSETS")) return folder;
    return std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "assets";
}

}  // namespace Taplo
