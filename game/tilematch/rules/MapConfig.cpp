#include "game/tilematch/rules/MapConfig.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include <fmt/format.h>

#include "engine/core/Digest.h"
#include "engine/core/Json.h"

namespace Taplo {

namespace {

using engine::Json;

std::array<float, 3> ReadThree(const Json& numbers, const std::string& what) {
    constexpr float kFarthest = 1e6f;  // so far, drawing orders are exact
    try {
        const std::array<float, 3> three{numbers.at(0), numbers.at(1), numbers.at(2)};
        if (std::ranges::all_of(three, [](float number) { return std::abs(number) <= kFarthest; })) return three;
    } catch (const std::exception&) {
    }
    throw std::runtime_error(what + " needs three numbers of a million at most");
}

TilePos ParseTile(const std::array<float, 3>& tile, const std::array<float, 3>& layer, const std::array<float, 3>& level) {
    return {(tile[0] + layer[0] + level[0]) / 100, (tile[1] + layer[1] + level[1]) / 100, tile[2] - layer[2] - level[2]};
}

// Lower rows are drawn over higher ones, and right tiles over left ones.
bool Precedes(const TilePos& a, const TilePos& b) { return a.y > b.y || (a.y == b.y && a.x < b.x); }

MapConfig ReadLayers(const Json& file, bool isMirrored) {
    constexpr std::size_t kMostTiles = 300;  // more find no place that can be seen, and dealing them would take minutes
    MapConfig map;
    map.levelData.p = ReadThree(file["p"], "the map's place");
    for (const Json& layer : file["l"]) {
        const std::string name = fmt::format("layer {}", map.levelData.l.size() + 1);
        if (!layer.is_object() || !layer.contains("p") || !layer.contains("t") || !layer["t"].is_array())
            throw std::runtime_error(name + " needs its place p and its tiles t");
        const MapConfig::L& place = map.levelData.l.emplace_back(MapConfig::L{ReadThree(layer["p"], name + "'s place")});

        const auto first = std::ptrdiff_t(map.tiles.size());
        for (const Json& tile : layer["t"]) {
            const auto number = std::ptrdiff_t(map.tiles.size()) - first + 1;
            map.tiles.push_back(ParseTile(ReadThree(tile, fmt::format("{}, tile {}", name, number)), place.p, map.levelData.p));
            if (isMirrored) map.tiles.back().x *= -1;
        }
        if (std::max(map.tiles.size(), map.levelData.l.size()) > kMostTiles)
            throw std::runtime_error(fmt::format("there are more than {} tiles or layers", kMostTiles));
        std::sort(map.tiles.begin() + first, map.tiles.end(), Precedes);
        float rank = 0;
        for (auto tile = map.tiles.begin() + first; tile != map.tiles.end(); ++tile) tile->z += rank++;
    }
    map.leftOut = int(map.tiles.size() % 3);
    map.tiles.erase(map.tiles.begin(), map.tiles.begin() + map.leftOut);
    return map;
}

}  // namespace

MapConfig MapConfig::Read(std::string_view text) {
    const Json file = Json::parse(text);
    if (!file.is_object() || !file.contains("p") || !file.contains("l") || !file["l"].is_array())
        throw std::runtime_error("a map is a record with its place p and its layers l");
    MapConfig map = ReadLayers(file, false);
    if (file.value("mirror", 1) != 0) map.mirrored = std::make_shared<MapConfig>(ReadLayers(file, true));
    return map;
}

std::string MapConfig::Digest() const {
    std::string places;
    for (const TilePos& tile : tiles) places += fmt::format("{} {} {}\n", tile.x, tile.y, tile.Order());
    return engine::Md5(places);
}

std::vector<std::string> MapConfig::Mistakes() const {
    constexpr float kLeft = -3, kRight = 3, kBottom = -2.5f, kTop = 3.5f;
    constexpr int kMostInLayer = 100;

    std::vector<std::string> mistakes;
    if (tiles.empty()) mistakes.push_back("there is no tile");
    if (leftOut > 0) mistakes.push_back(fmt::format("tiles that make no whole triple: {}", leftOut));
    for (int layer = 1; layer < int(levelData.l.size()); ++layer)
        if (levelData.LayerBase(layer) < levelData.LayerBase(layer - 1) + kMostInLayer)
            mistakes.push_back(fmt::format("layer {} does not lie above layer {}", layer + 1, layer));
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        const TilePos& tile = tiles[i];
        const int layer = levelData.LayerOf(tile);
        const std::string name = fmt::format("layer {}, tile at {}, {}", layer + 1, tile.x, tile.y);
        if (tile.x < kLeft || tile.x > kRight || tile.y < kBottom || tile.y > kTop) mistakes.push_back(name + ": out of sight");
        if (tile.Order() >= levelData.LayerBase(layer) + kMostInLayer)
            mistakes.push_back(fmt::format("{}: there are more than {} tiles in the layer", name, kMostInLayer));
        for (std::size_t j = i + 1; j < tiles.size(); ++j) {
            const float apart = std::max(std::abs(tiles[j].x - tile.x), std::abs(tiles[j].y - tile.y));
            const int above = levelData.LayerOf(tiles[j]) - layer;
            if (above == 0 && apart < 0.999f) mistakes.push_back(name + ": another one is too near");
            if (above == 1 && apart < 0.1f) mistakes.push_back(name + ": the next layer hides it");
        }
    }
    return mistakes;
}

}  // namespace Taplo
