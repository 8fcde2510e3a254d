// Deals a level's faces on its map, so that the board can be won.
#pragma once

#include <memory>

#include "engine/core/Random.h"
#include "game/tilematch/rules/LevelRules.h"
#include "game/tilematch/rules/TileBoard.h"

namespace Taplo {

TileBoard Deal(std::shared_ptr<const TileStack> stack, const Deck& deck, engine::Dice& dice);

}  // namespace Taplo
