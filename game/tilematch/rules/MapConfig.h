// Where the tiles of a level lie.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

namespace Taplo {

// A tile's middle in board units, x to the right and y up; z is its drawing order, the highest on top.
struct TilePos {
    float x = 0, y = 0, z = 0;
    int Order() const { return int(z); }
    bool operator==(const TilePos&) const = default;
};

struct MapConfig : engine::Asset {
    struct L {  // a layer, the lowest first
        std::array<float, 3> p{};
    };
    struct Level {
        std::array<float, 3> p{};
        std::vector<L> l;
        // The lowest drawing order of the layer's tiles; they take it and the next 99.
        int LayerBase(int layer) const { return -int(p[2]) - int(l[std::size_t(layer)].p[2]); }
        int LayerOf(const TilePos& tile) const {
            int layer = int(l.size()) - 1;
            while (layer > 0 && tile.Order() < LayerBase(layer)) --layer;
            return layer;
        }
    };

    int level = 0;  // the map's number
    Level levelData;
    // Layer by layer, in each from the top row to the bottom row and from left to right. Always whole triples.
    std::vector<TilePos> tiles;
    int leftOut = 0;                      // tiles of the file that made no whole triple
    std::shared_ptr<MapConfig> mirrored;  // left and right exchanged; null where that would spoil a letter

    // Throws std::runtime_error that says which layer and tile is wrong.
    static MapConfig Read(std::string_view text);
    std::string Digest() const;  // of where the tiles lie
    // What a player would dislike: tiles out of sight or too near to each other, and tiles that were left out.
    std::vector<std::string> Mistakes() const;
};

}  // namespace Taplo
