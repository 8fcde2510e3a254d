// Keeps what was loaded by key until it is released as often as it was loaded.
#pragma once

#include <deque>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Ref.h"
#include "game/framework/assets/AssetLoaderBase.h"

namespace Taplo {

class AddressableAssetLoader : public AssetLoaderBase, public engine::Tracked {
public:
    void OnInit() override {}
    void Release(std::string_view key) override;

    // Builds the template under the parent. Null when there is no such template or the parent has gone meanwhile.
    engine::Task<engine::Ref<engine::SceneObject>> AAInstantiateAsync(std::string key, engine::Ref<engine::SceneObject> parent);

protected:
    AssetPtr<engine::Asset> LoadNow(const AssetType& type, const std::string& path) override { return type.loadNow(path); }
    engine::Task<AssetPtr<engine::Asset>> LoadKeyed(const AssetType& type, std::string key) override;

private:
    using Handle = engine::Task<AssetPtr<engine::Asset>>;  // its result lives as long as the handle
    using Segments = std::span<const std::string_view>;

    // A node of the tree that the keys' slashes make.
    struct AssetHandle {
        std::deque<Handle> handleQueue;  // of the loads of exactly this key, the oldest first
        std::map<std::string, AssetHandle, std::less<>> children;

        bool HasHandles() const { return !handleQueue.empty() || !children.empty(); }
        void Release(Segments below);
    };

    AssetHandle _handles;
};

}  // namespace Taplo
