// The key L gives a piece of gold.
#include "engine/ui/Input.h"
#include "game/data/PlayerPrefsData.h"
#include "game/framework/core/LoadHooks.h"
#include "game/platform/SdkManager.h"

namespace Taplo {

static const LoadHook hook(LoadMoment::AfterFirstScene, [] {
    if (!SdkManager::IsShowLog) return;
    engine::The<engine::Input>().onKey.push_back([](engine::Key, char letter) {
        if (letter != 'l' || engine::The<engine::Input>().onText) return false;  // somebody may be writing
        PlayerPrefsData::AddGold(1);
        return true;
    });
});

}  // namespace Taplo
