#include "game/tilematch/rules/TileStack.h"

#include <cmath>

namespace Taplo {

TileStack::TileStack(std::span<const TilePos> tiles) : _coverCounts(tiles.size()) {
    const auto covers = [](const TilePos& upper, const TilePos& lower) {
        return upper.Order() > lower.Order() && std::abs(upper.x - lower.x) < kReach && std::abs(upper.y - lower.y) < kReach;
    };
    _firstBelow.reserve(tiles.size() + 1);
    for (const TilePos& upper : tiles) {
        _firstBelow.push_back(int(_below.size()));
        for (std::size_t lower = 0; lower < tiles.size(); ++lower) {
            if (!covers(upper, tiles[lower])) continue;
            _below.push_back(TileId(lower));
            ++_coverCounts[lower];
        }
    }
    _firstBelow.push_back(int(_below.size()));
}

}  // namespace Taplo
