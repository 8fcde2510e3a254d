#include "game/framework/timers/UpdataManager.h"

#include "engine/loop/Loop.h"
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
    loop.onPause.push_back([hub = engine::Ref<UpdataManager>(this)](bool isPaused) {
        if (hub) hub->_pauseEvents.CallAll(isPaused);
    });
    loop.onQuit.push_back([hub = engine::Ref<UpdataManager>(this)] {
        if (hub) hub->_quitEvents.CallAll();
    });
}

}  // namespace Taplo
