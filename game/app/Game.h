// The game put together: the engine, the framework's services and the first scene. The player's program, the workbench
// and whole-game tests all start it this way.
#pragma once

#include "engine/App.h"

namespace Taplo {

class Game {
public:
    explicit Game(const engine::AppSettings& settings);
    ~Game();

    engine::App& App() { return _app; }
    void Frame(float seconds = 1.0f / 60) { _app.Frame(seconds); }

    // Where the asset builder put the assets: beside the program, or PLUMORA_ASSETS.
    static std::string AssetFolder();

private:
    engine::App _app;
};

}  // namespace Taplo
