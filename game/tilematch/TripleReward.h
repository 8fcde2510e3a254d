// What three alike bring: diamonds, or the game whose tiles they are. Credited at once and whole; three icons carry it to
// where it is counted, and what the currency bar shows follows them.
#pragma once

#include <array>

#include "engine/core/Math.h"
#include "game/data/TileCategory.h"

namespace Taplo {

class TripleReward {
public:
    static TripleReward Pay(TileCategory tiles, float delay);  // seconds until the icons set out
    void Fly(engine::Vec2 from) const;

private:
    TileCategory _tiles = TileCategory::Normal;
    std::array<float, 3> _flights{};  // seconds
};

}  // namespace Taplo
