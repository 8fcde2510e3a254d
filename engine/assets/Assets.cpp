#include "engine/assets/Assets.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Counted.h"
#include "engine/core/Log.h"
#include "engine/core/TypeName.h"
#include "engine/platform/Package.h"

namespace engine {

namespace {

struct NoSuchFile : std::runtime_error {
    NoSuchFile() : runtime_error("there is no such file") {}
};

void ThrowIfMissing(const std::string& file) {
    if (file.empty()) throw NoSuchFile();
}

}  // namespace

Assets::Assets(std::string folder) : _folder(std::move(folder)) {}

Task<std::shared_ptr<const Asset>> Assets::LoadAny(std::type_index type, std::string key) {
    Entry& entry = _entries[{type, key}];
    if (!entry.loading.IsPending()) {  // else LoadNow may know the asset already, but it is not complete
        if (auto asset = entry.asset.lock()) co_return asset;
        entry.loading = Begin(type, std::move(key), entry);
    }
    const auto loading = entry.loading;
    if (!loading.IsPending()) entry.loading = {};  // done at once; the task would keep the asset alive
    co_return co_await loading;
}

Task<std::shared_ptr<const Asset>> Assets::Begin(std::type_index type, std::string key, Entry& entry) {
    const Counted pending(_pending);
    std::shared_ptr<Asset> asset;
    try {
        const std::string file = FileOf(type, key);
        ThrowIfMissing(file);
        const AssetKind& kind = KindOf(type);
        if (kind.load)
            asset = co_await kind.load(key, file);
        else
            asset = kind.loadNow(key, file);
        if (asset) asset->key = key;
    } catch (const TaskCancelled&) {
        throw;
    } catch (const std::exception& failure) {
        Complain(key, entry, failure);
    }
    entry.loading = {};
    if (auto loadedMeanwhile = entry.asset.lock()) co_return loadedMeanwhile;
    entry.asset = asset;
    co_return asset;
}

std::shared_ptr<const Asset> Assets::LoadAnyNow(std::type_index type, const std::string& key) {
    Entry& entry = _entries[{type, key}];
    if (auto asset = entry.asset.lock()) return asset;
    try {
        const std::string file = FileOf(type, key);
        ThrowIfMissing(file);
        const AssetKind& kind = KindOf(type);
        if (!kind.loadNow) throw std::runtime_error("this kind of asset cannot be loaded at once");
        if (auto asset = kind.loadNow(key, file)) {
            asset->key = key;
            entry.asset = asset;
            return asset;
        }
    } catch (const std::exception& failure) {
        Complain(key, entry, failure);
    }
    return nullptr;
}

// A file may be missing on purpose, but never broken.
void Assets::Complain(std::string_view key, Entry& entry, const std::exception& why) {
    const bool isMissing = dynamic_cast<const NoSuchFile*>(&why);
    if (!entry.hasFailed) Log(isMissing ? LogLevel::Warning : LogLevel::Error, fmt::format("asset {}: {}", key, why.what()));
    entry.hasFailed = true;
}

const AssetKind& Assets::KindOf(std::type_index type) const {
    const auto found = _kinds.find(type);
    if (found == _kinds.end())
        throw std::logic_error(
            fmt::format("nobody has said how a {0} is read: Assets::Register<{0}> has to come first", ShortTypeName(type)));
    return found->second;
}

std::string Assets::FileOf(std::type_index type, std::string_view key) const {
    const std::string file = fmt::format("{}/{}{}", _folder, key, KindOf(type).extension);
    return package::Has(file) ? file : std::string();
}

std::vector<std::string> Assets::KeysOf(std::type_index type, std::string_view folder) const {
    const std::string& extension = KindOf(type).extension;
    const std::string start = folder.empty() ? "" : std::string(folder) + "/";
    std::vector<std::string> keys;
    for (auto& file : package::FilesBelow(_folder + "/" + start))
        if (file.ends_with(extension)) keys.push_back(start + file.substr(0, file.size() - extension.size()));
    std::ranges::sort(keys);
    return keys;
}

std::optional<std::string> Assets::ReadText(std::string_view pathInFolder) const {
    return package::Read(fmt::format("{}/{}", _folder, pathInFolder));
}

}  // namespace engine
