#include "game/framework/core/LoadHooks.h"

#include <vector>

namespace Taplo {

static std::vector<void (*)()>& HooksOf(LoadMoment moment) {
    static std::vector<void (*)()> hooks[2];
    return hooks[int(moment)];
}

LoadHook::LoadHook(LoadMoment moment, void (*run)()) { HooksOf(moment).push_back(run); }

void LoadHook::RunAll(LoadMoment moment) {
    for (auto run : HooksOf(moment)) run();
}

}  // namespace Taplo
