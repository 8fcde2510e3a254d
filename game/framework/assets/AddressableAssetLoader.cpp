#include "game/framework/assets/AddressableAssetLoader.h"

namespace Taplo {

namespace {

// "A/B" has two segments, "A//B" three. A key that starts with a slash has no place in the tree.
std::vector<std::string_view> SegmentsOf(std::string_view key) {
    std::vector<std::string_view> segments;
    if (key.empty() || key.front() == '/') return segments;
    for (std::size_t slash; (slash = key.find('/')) != std::string_view::npos; key.remove_prefix(slash + 1))
        segments.push_back(key.substr(0, slash));
    segments.push_back(key);
    return segments;
}

}  // namespace

engine::Task<AssetPtr<engine::Asset>> AddressableAssetLoader::LoadKeyed(const AssetType& type, std::string key) {
    const Handle handle = type.load(key);
    if (const auto segments = SegmentsOf(key); !segments.empty()) {
        AssetHandle* node = &_handles;
        for (auto segment : segments) node = &node->children[std::string(segment)];
        node->handleQueue.push_back(handle);
    }
    return handle;
}

void AddressableAssetLoader::Release(std::string_view key) {
    if (const auto segments = SegmentsOf(key); !segments.empty()) _handles.Release(segments);
}

void AddressableAssetLoader::AssetHandle::Release(Segments below) {
    if (!below.empty()) {
        const auto child = children.find(below.front());
        if (child == children.end()) return;
        child->second.Release(below.subspan(1));
        if (!child->second.HasHandles()) children.erase(child);
    } else if (!handleQueue.empty()) {
        handleQueue.pop_front();
    } else {
        children.clear();
    }
}

engine::Task<engine::Ref<engine::SceneObject>> AddressableAssetLoader::AAInstantiateAsync(
    std::string key, engine::Ref<engine::SceneObject> parent) {
    const auto found = co_await engine::The<engine::Assets>().Load<engine::Template>(std::move(key));
    if (!found || !parent) co_return nullptr;
    co_return engine::Ref(found->Build(parent.Get()));
}

}  // namespace Taplo
