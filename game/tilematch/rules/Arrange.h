// Has the faces of a board change places until it is as hard as wished.
#pragma once

#include "engine/core/Random.h"
#include "game/tilematch/rules/LevelRules.h"
#include "game/tilematch/rules/TileBoard.h"

namespace Taplo {

// By chance alone a board may be hopeless or trivial. So a careful player tries each order, and the next one is laid more
// easily or less so, until he wins as often as he should; if he never does, the order that came nearest stays.
// What is judged by more games is judged more exactly, and takes longer. The tray stays as it is.
void Arrange(TileBoard& board, const Odds& odds, int games, engine::Dice& dice);

}  // namespace Taplo
