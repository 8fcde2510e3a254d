// Something loaded from assets/ and shared by everyone who uses it.
#pragma once

#include <memory>
#include <string>

namespace engine {

struct Asset {
    virtual ~Asset() = default;
    std::string key;  // "Awards/UICommonReward"
};

template <class T>
using AssetPtr = std::shared_ptr<const T>;

}  // namespace engine
