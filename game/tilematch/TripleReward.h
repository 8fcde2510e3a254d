// What three alike bring: diamonds, or the game whose tiles they are. Credited at once and whole; three icons carry it to
// where it is counted, and what the currency bar shows follows them.
#pragma once

#include "engine/core/Math.h"
#include "game/data/TileCategory.h"

namespace Taplo {

struct TripleReward {
    static void Pay(TileCategory tiles, float delay);  // seconds until the icons set out
    static void Fly(TileCategory tiles, engine::Vec2 from);
};

}  // namespace Taplo
