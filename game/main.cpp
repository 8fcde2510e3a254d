// The player's program. It logs nothing: what he must know, pages tell him.
#include "engine/core/Log.h"
#include "game/app/Game.h"

int main() {
    engine::SetLogLevel(engine::LogLevel::None);
    return Taplo::Game::Play();
}
