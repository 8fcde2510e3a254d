#include "game/framework/timers/UpdataManager.h"

#include "engine/app/Loop.h"
#include "engine/scene/SceneObject.h"
#include "game/framework/core/LoadHooks.h"

namespace Taplo {

namespace {

const LoadHook hook(LoadMoment::AfterFirstScene, &UpdataManager::OnRuntimeMethodLoad);

engine::Ref<UpdataManager> instance;

}  // namespace

UpdataManager& UpdataManager::Instance() {
    if (!instance) {
        engine::SceneObject& host = engine::SceneObject::Create("UpdataManager");
        host.SurviveSceneLoads();
        instance = host.Add<UpdataManager>();
    }
    return *instance;
}

void UpdataManager::Created() {
    auto& loop = engine::The<engine::Loop>();
    loop.onPause.Add(engine::Bind<&UpdataManager::OnPause>(this));
    loop.onQuit.Add(engine::Bind<&UpdataManager::OnQuit>(this));
}

}  // namespace Taplo
