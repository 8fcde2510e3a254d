// Finds, loads and shares assets by their keys. Workers read and decode files, so that loading never stops a frame.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Service.h"
#include "engine/core/Task.h"

namespace engine {

// How one type of asset is found and made: templates lie in "Awards/UICommonReward.page", atlases in "Common/CommonAtlas.atlas".
// An asset that needs others (a page its pictures) loads them in its Load.
struct AssetKind {
    std::string extension;  // ".page"
    std::function<Task<std::shared_ptr<Asset>>(std::string key, std::string file)> load;
    // Blocks. One of the two may be missing: small texts need only this one.
    std::function<std::shared_ptr<Asset>(const std::string& key, const std::string& file)> loadNow;
};

class Assets : public Service<Assets>, public Tracked {
public:
    // The folder that the asset builder writes.
    explicit Assets(std::string folder);
    ~Assets() override { EndTasks(); }

    template <class T>
    void Register(AssetKind kind) {
        _kinds[typeid(T)] = std::move(kind);
    }
    template <class T>
    const AssetKind& Kind() const {
        return KindOf(typeid(T));
    }

    // Empty when there is no such asset or it cannot be read; what was wrong is in the log.
    // As long as somebody holds the asset, a second load of the same key yields the same one.
    template <class T>
    Task<AssetPtr<T>> Load(std::string key) {
        auto asset = co_await LoadAny(typeid(T), std::move(key));
        co_return std::dynamic_pointer_cast<const T>(asset);
    }
    // At once, on the main thread: small data only.
    template <class T>
    AssetPtr<T> LoadNow(const std::string& key) {
        return std::dynamic_pointer_cast<const T>(LoadAnyNow(typeid(T), key));
    }

    template <class T>
    bool Has(std::string_view key) const {
        return !FileOf(typeid(T), key).empty();
    }
    template <class T>
    std::vector<std::string> Keys(std::string_view folder = "") const {  // sorted; below the folder
        return KeysOf(typeid(T), folder);
    }

    const std::string& Folder() const { return _folder; }
    std::optional<std::string> ReadText(std::string_view pathInFolder) const;
    int Pending() const { return _pending; }  // loads under way
    // The next load of each key reads its files again. Who holds an asset keeps it as it is. Nothing may be loading meanwhile.
    void Forget() { _entries.clear(); }

private:
    Task<std::shared_ptr<const Asset>> LoadAny(std::type_index type, std::string key);
    std::shared_ptr<const Asset> LoadAnyNow(std::type_index type, const std::string& key);
    struct Entry;
    Task<std::shared_ptr<const Asset>> Begin(std::type_index type, std::string key, Entry& entry);
    void Complain(std::string_view key, Entry& entry, const std::exception& why);
    const AssetKind& KindOf(std::type_index type) const;
    std::string FileOf(std::type_index type, std::string_view key) const;
    std::vector<std::string> KeysOf(std::type_index type, std::string_view folder) const;

    struct Entry {
        std::weak_ptr<const Asset> asset;
        Task<std::shared_ptr<const Asset>> loading;
        bool hasFailed = false;
    };
    std::string _folder;
    std::map<std::type_index, AssetKind> _kinds;
    std::map<std::pair<std::type_index, std::string>, Entry> _entries;
    int _pending = 0;
};

}  // namespace engine
