#include "game/framework/assets/AssetLoaderBase.h"

namespace Taplo {

engine::Task<SceneInstance> AssetLoaderBase::LoadScene(std::string key, bool isAdditive, bool activateOnLoad) {
    const SceneInstance instance{co_await Load<engine::Template>(std::move(key)), isAdditive};
    if (instance.scene && activateOnLoad) instance.Activate();
    co_return instance;
}

}  // namespace Taplo
