// The one gateway through which the game gets its assets. Features reach it through Dador.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "game/framework/core/Singleton.h"

namespace Taplo {

using engine::AssetPtr;

// One type of asset, for loaders that need not know which.
struct AssetType {
    engine::Task<AssetPtr<engine::Asset>> (*load)(std::string key);
    AssetPtr<engine::Asset> (*loadNow)(const std::string& path);
    std::vector<std::string> (*keysIn)(std::string_view folder);

    template <class T>
    static const AssetType& Of();
};

// A scene that is loaded and perhaps not shown yet.
struct SceneInstance {
    AssetPtr<engine::Template> scene;  // null when it could not be loaded
    bool isAdditive = false;
    void Activate() const { engine::The<engine::Scene>().Load(*scene, isAdditive); }
};

class AssetLoaderBase : public Singleton<AssetLoaderBase> {
public:
    // At once: null when there is no such asset. Nobody but the caller keeps it loaded.
    template <class T>
    AssetPtr<T> LoadResource(const std::string& path) {
        return std::dynamic_pointer_cast<const T>(LoadNow(AssetType::Of<T>(), path));
    }
    template <class T>
    std::vector<AssetPtr<T>> LoadAllResources(const std::string& folder) {
        std::vector<AssetPtr<T>> all;
        for (const auto& path : AssetType::Of<T>().keysIn(folder)) all.push_back(LoadResource<T>(path));
        return all;
    }

    // Completes with null when the asset cannot be loaded, and calls onLoaded afterwards. The asset stays loaded until
    // Release has been called as often as Load.
    template <class T>
    engine::Task<AssetPtr<T>> Load(std::string key, std::function<void(AssetPtr<T>)> onLoaded = {}) {
        return Told(As<T>(LoadKeyed(AssetType::Of<T>(), std::move(key))), std::move(onLoaded));
    }
    // All at once; the results come in the order of the keys.
    template <class T>
    engine::Task<std::vector<AssetPtr<T>>> LoadMany(std::vector<std::string> keys,
                                                    std::function<void(std::vector<AssetPtr<T>>)> onLoaded = {}) {
        std::vector<engine::Task<AssetPtr<T>>> loads;
        for (auto& key : keys) loads.push_back(Load<T>(std::move(key)));
        return Told(engine::WhenAll(std::move(loads)), std::move(onLoaded));
    }
    engine::Task<SceneInstance> LoadScene(std::string key, bool isAdditive = false, bool activateOnLoad = true);

    // Gives back the oldest load of this key; when there is none, everything below it, as if it were a folder.
    virtual void Release(std::string_view key) = 0;

protected:
    virtual AssetPtr<engine::Asset> LoadNow(const AssetType& type, const std::string& path) = 0;
    virtual engine::Task<AssetPtr<engine::Asset>> LoadKeyed(const AssetType& type, std::string key) = 0;

private:
    template <class T>
    static engine::Task<AssetPtr<T>> As(engine::Task<AssetPtr<engine::Asset>> loading) {
        co_return std::dynamic_pointer_cast<const T>(co_await loading);
    }
    template <class Result>
    static engine::Task<Result> Told(engine::Task<Result> loading, std::function<void(Result)> onLoaded) {
        if (onLoaded) Tell(loading, std::move(onLoaded)).Forget();
        return loading;
    }
    template <class Result>
    static engine::Task<> Tell(engine::Task<Result> loading, std::function<void(Result)> onLoaded) {
        onLoaded(co_await loading);
    }
};

template <class T>
const AssetType& AssetType::Of() {
    static const AssetType type{
        [](std::string key) -> engine::Task<AssetPtr<engine::Asset>> {
            co_return co_await engine::The<engine::Assets>().Load<T>(std::move(key));
        },
        [](const std::string& path) -> AssetPtr<engine::Asset> {
            auto& assets = engine::The<engine::Assets>();
            return assets.Has<T>(path) ? assets.LoadNow<T>(path) : nullptr;
        },
        [](std::string_view folder) { return engine::The<engine::Assets>().Keys<T>(folder); },
    };
    return type;
}

}  // namespace Taplo
