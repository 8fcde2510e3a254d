// Several of the game's files in one, to be fetched together. One line names them with their sizes, then they follow each other:
//
//     {"Party/Hats.atlas": 120, "Party/Hats.png": 4711}
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

struct AssetBundle {
    std::map<std::string, std::string> files;  // what is in them, by their names

    // Throws std::exception for anything else.
    static std::shared_ptr<const AssetBundle> Parse(std::string_view bytes);
};
using AssetBundlePtr = std::shared_ptr<const AssetBundle>;

}  // namespace engine
