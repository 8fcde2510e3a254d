// What three alike bring: diamonds, or the game whose tiles they are. Credited at once and whole; three icons carry it to
// where it is counted, and what the currency bar shows follows them.
#pragma once

#include "engine/core/Math.h"
#include "game/data/TileCategory.h"

namespace Taplo {

class TripleReward {
public:
    static TripleReward Pay(TileCategory tiles, float delay);  // seconds until the icons set out
    void Fly(engine::Vec2 from, engine::Vec2 amount) const;    // where the text with the amount has room

private:
    TileCategory _tiles = TileCategory::Normal;
    int _diamonds = 0;
};

}  // namespace Taplo
