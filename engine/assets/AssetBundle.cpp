#include "engine/assets/AssetBundle.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/core/Json.h"

namespace engine {

AssetBundlePtr AssetBundle::Parse(std::string_view bytes) {
    const std::size_t start = bytes.find('\n') + 1;
    const OrderedJson sizes = OrderedJson::parse(bytes.substr(0, start));
    bytes.remove_prefix(start);
    auto bundle = std::make_shared<AssetBundle>();
    for (auto& [name, entry] : sizes.items()) {
        const auto size = entry.get<std::size_t>();
        if (size > bytes.size()) throw std::runtime_error("the bundle is torn");
        bundle->files[name] = bytes.substr(0, size);
        bytes.remove_prefix(size);
    }
    if (!bytes.empty()) throw std::runtime_error("the bundle holds more than it says");
    return bundle;
}

}  // namespace engine
