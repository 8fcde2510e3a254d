// The program of those who build the game: what players get, and the tools.
#include "engine/core/Log.h"
#include "game/app/Game.h"
#include "game/debug/StackTrace.h"
#include "game/platform/SdkManager.h"

int main() {
    engine::SetLogLevel(engine::LogLevel::Debug);
    Taplo::SdkManager::IsShowLog = true;
    Taplo::WatchForCrashes();
    return Taplo::Game::Play();
}
