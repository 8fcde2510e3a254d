// The board of the level in play, as it lies in the record of the tile game: the next start goes on with it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/data/TileCategory.h"
#include "game/framework/util/SavedFields.h"

namespace Taplo {

struct SavedBoard {
    static constexpr char kGone = '-', kFirstKind = 'a';

    std::string map;                              // the digest of where the tiles lie: no other map will do
    std::string tiles;                            // a letter for the kind of each
    std::vector<std::int32_t> picks;              // those in the tray, the oldest first
    TileCategory special = TileCategory::Normal;  // of the first kind
    bool isExplained = false;                     // the tutorial is under way on it

    bool IsEmpty() const { return tiles.empty(); }
    void Fields(SavedFields& fields) {
        fields("map", map)("tiles", tiles)("picks", picks)("special", special)("isExplained", isExplained);
    }
};

}  // namespace Taplo
