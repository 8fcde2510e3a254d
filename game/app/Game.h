// The game put together: the engine, the framework's services and the first scene. The player's program, the workbench
// and whole-game tests all start it this way.
#pragma once

#include <memory>

#include "engine/app/App.h"
#include "engine/assets/Asset.h"
#include "engine/assets/RemoteContent.h"

namespace engine {
class Template;
}

namespace Taplo {

class Game {
public:
    explicit Game(const engine::AppSettings& settings);
    // The whole life of the program, for its main function. What keeps it from starting is told to the player.
    static int Play();

    // The next frame shows it. Throws std::runtime_error when there is none.
    void OpenFirstScene();

    engine::App& App() { return _app; }
    void Frame(float seconds = 1.0f / 60) { _app.Frame(seconds); }

    // Where the assets lie: as installed or as built, seen from the program, or where PLUMORA_ASSETS says.
    static std::string AssetFolder();

private:
    struct Framework {
        ~Framework();
    };

    engine::App _app;
    std::unique_ptr<engine::RemoteContent> _content;
    Framework _framework;
};

}  // namespace Taplo
