// What follows from a level's number alone: its map, and what is dealt on it.
#pragma once

#include <functional>

#include "engine/core/Random.h"
#include "game/tilematch/rules/TileCategory.h"

namespace Taplo {

// How many maps there are, from number 1 on. Later levels play the maps from 11 on again, with more kinds of tiles.
inline constexpr int kMapCount = 40;
int MapOfLevel(int level);

// The level whose map and faces are played when the player has reached this one: itself, as far as the levels go.
int PlayedLevel(int reachedLevel, engine::Random& random);

int TileKindCount(int level);               // ordinary faces
TileCategory LevelTileCategory(int level);  // whose triple the level brings, if that game exists

// What a level deals. A kind is the place of its face in the level's list of faces: the special face, if there is one,
// then the ordinary ones from the first on. Of kind 0 there are always just three tiles.
struct Deck {
    int kinds = 3;
    TileCategory special = TileCategory::Normal;  // of kind 0
    bool isGuided = false;                        // kind 0 lies where the first guide points

    // Asks for the wheel, the gacha and the scratch card whether that game can open now; if not, all tiles are ordinary.
    static Deck OfLevel(int level, const std::function<bool(TileCategory)>& canOpen);
};

}  // namespace Taplo
