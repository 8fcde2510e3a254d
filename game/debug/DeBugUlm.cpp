#include "game/debug/DeBugUlm.h"

#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "game/debug/DebugView.h"
#include "game/framework/core/LoadHooks.h"
#include "game/platform/SdkManager.h"

namespace DeBugUlm {

static const Taplo::LoadHook hook(Taplo::LoadMoment::AfterFirstScene, [] {
    if (Taplo::SdkManager::IsShowLog) Debug::CreateDebugView();
});

void Debug::CreateDebugView() {
    if (View) return;
    engine::SceneObject& canvas = engine::The<engine::Assets>().LoadNow<engine::Template>("Debug/DebugViewCanvas")->Build();
    canvas.SurviveSceneLoads();
    View = canvas.Get<DebugView>();
    View->Init();
}

void Debug::AddDebugButtons(const std::vector<DebugButtonEntry>& entries) {
    DebugButtons.insert(DebugButtons.end(), entries.begin(), entries.end());
}

}  // namespace DeBugUlm
