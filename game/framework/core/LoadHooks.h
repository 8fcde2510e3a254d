// What has to run once around the loading of the first scene. The start-up code of the game runs both lists.
#pragma once

namespace Taplo {

enum class LoadMoment { BeforeFirstScene, AfterFirstScene };

// A part of the game asks for its hook beside its own code:
//     static const LoadHook hook(LoadMoment::AfterFirstScene, &DaySystem::OnRuntimeMethodLoad);
class LoadHook {
public:
    LoadHook(LoadMoment moment, void (*run)());
    static void RunAll(LoadMoment moment);
};

}  // namespace Taplo
