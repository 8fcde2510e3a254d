// Pictures and asset bundles from the web. What is fetched to be kept stays on the device, and is fetched no second time:
//
//     image->SetSprite(co_await The<NetResCache>().LoadTextureAsync("https://plumora.example/party.png", true));
//
// Only safe addresses are asked. Whoever gets null finds the reason in the log.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/AssetBundle.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "engine/draw/Sprite.h"
#include "engine/net/Http.h"
#include "game/framework/core/Singleton.h"

namespace Taplo {

class NetResCache : public Singleton<NetResCache>, public engine::Tracked {
public:
    using Progress = std::function<void(float)>;  // hears from 0 to 1 how much has come

    ~NetResCache() override { EndTasks(); }
    void OnInit() override {}

    engine::Task<engine::SpritePtr> LoadTextureAsync(std::string url, bool cache = false);  // PNG or JPEG
    engine::Task<engine::AssetBundlePtr> LoadAssetBundleAsync(std::string url);
    engine::AssetBundlePtr LoadAssetBundle(const std::string& url);  // at once, if it is on the device
    engine::Task<engine::AssetBundlePtr> DownloadAssetBundleAsync(std::string url, Progress onProgress = {}, bool cache = true);

    bool HasCache(std::string_view url);
    static std::string CatlogPath();
    static std::string TexturesPath();
    static std::string AssetBundlePath();

private:
    friend struct NetResCachePath;
    struct Request {
        std::string url, folder;
        bool mayBeStored, isKept;
        Progress onProgress;
    };
    template <class T>
    engine::Task<T> Load(Request request, engine::Task<T> (*make)(std::string bytes));
    static engine::Task<engine::HttpAnswer> Get(std::string url, Progress onProgress);
    engine::Task<> Save(std::string folder, std::string name, std::string bytes);
    bool IsStored(const std::string& folder, const std::string& name);
    void LoadIndex();
    static std::string GetFileName(std::string_view url);

    std::vector<std::string> _files;  // the index: the names of all that is stored, in this order
    bool _isIndexLoaded = false;
};

struct NetResCachePath {
    static std::string GetCachePath();
    static void ClearCache();
};

}  // namespace Taplo
