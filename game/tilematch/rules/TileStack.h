// Which tiles lie on which. Worked out once for a map and shared by all boards that are dealt on it.
#pragma once

#include <span>
#include <vector>

#include "game/tilematch/rules/MapConfig.h"
#include "game/tilematch/rules/TileRow.h"

namespace Taplo {

class TileStack {
public:
    static constexpr float kReach = 0.92f;  // tiles whose middles are nearer than this, both ways, lie on each other

    explicit TileStack(std::span<const TilePos> tiles);

    int Count() const { return int(_coverCounts.size()); }
    std::span<const TileId> Below(TileId tile) const {  // every tile that it covers, however little
        const auto first = std::size_t(_firstBelow[std::size_t(tile)]), end = std::size_t(_firstBelow[std::size_t(tile) + 1]);
        return {_below.data() + first, end - first};
    }
    int CoverCount(TileId tile) const { return _coverCounts[std::size_t(tile)]; }  // how many cover it at first

private:
    std::vector<int> _coverCounts, _firstBelow;
    std::vector<TileId> _below;
};

}  // namespace Taplo
