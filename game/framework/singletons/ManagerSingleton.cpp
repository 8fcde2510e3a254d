#include "game/framework/singletons/ManagerSingleton.h"

namespace Taplo {

std::vector<std::unique_ptr<IFeatureManager>>& IFeatureManager::Managers() {
    static std::vector<std::unique_ptr<IFeatureManager>> managers;
    return managers;
}

std::vector<IFeatureManager*> IFeatureManager::All() {
    std::vector<IFeatureManager*> all;
    for (auto& manager : Managers()) all.push_back(manager.get());
    return all;
}

void IFeatureManager::DestroyAll() {
    while (!Managers().empty()) Managers().pop_back();
}

}  // namespace Taplo
