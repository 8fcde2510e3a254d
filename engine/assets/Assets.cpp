#include "engine/assets/Assets.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/core/Log.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Up for as long as something is under way, however it ends.
class Counted {
public:
    explicit Counted(int& count) : _count(count) { ++_count; }
    Counted(const Counted&) = delete;
    ~Counted() { --_count; }

private:
    int& _count;
};

void ThrowIfMissing(const std::string& file) {
    if (file.empty()) throw std::runtime_error("there is no such file");
}

}  // namespace

Assets::Assets(std::string folder) : _folder(std::move(folder)) {}

Task<std::shared_ptr<const Asset>> Assets::LoadAny(std::type_index type, std::string key) {
    Entry& entry = _entries[{type, key}];
    if (auto asset = entry.asset.lock()) co_return asset;
    if (!entry.loading.IsPending()) entry.loading = Begin(type, std::move(key), entry);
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
        Complain(key, entry, failure.what());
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
        Complain(key, entry, failure.what());
    }
    return nullptr;
}

void Assets::Complain(std::string_view key, Entry& entry, const char* why) {
    if (!entry.hasFailed) LogWarning("asset {}: {}", key, why);
    entry.hasFailed = true;
}

const AssetKind& Assets::KindOf(std::type_index type) const {
    const auto found = _kinds.find(type);
    if (found == _kinds.end()) throw std::logic_error(std::string("no such kind of asset: ") + type.name());
    return found->second;
}

std::string Assets::FileOf(std::type_index type, std::string_view key) const {
    std::string file = fmt::format("{}/{}{}", _folder, key, KindOf(type).extension);
    std::error_code error;
    return fs::is_regular_file(file, error) ? file : std::string();
}

std::vector<std::string> Assets::KeysOf(std::type_index type, std::string_view folder) const {
    const std::string& extension = KindOf(type).extension;
    std::vector<std::string> keys;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(fs::path(_folder) / folder, error), end; !error && entry != end;
         entry.increment(error)) {
        std::string key = entry->path().lexically_relative(_folder).generic_string();
        if (!key.ends_with(extension)) continue;
        key.resize(key.size() - extension.size());
        keys.push_back(std::move(key));
    }
    std::sort(keys.begin(), keys.end());
    return keys;
}

std::optional<std::string> Assets::ReadText(std::string_view pathInFolder) const {
    std::ifstream file(fs::path(_folder) / pathInFolder, std::ios::binary);
    if (!file) return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(file), {});
}

}  // namespace engine
