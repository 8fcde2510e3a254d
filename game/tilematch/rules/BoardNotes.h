// What is written down of a board, so that the next start goes on with it.
#pragma once

#include <memory>
#include <optional>

#include "game/data/SavedBoard.h"
#include "game/tilematch/rules/LevelRules.h"
#include "game/tilematch/rules/TileBoard.h"

namespace Taplo {

// As it lies now, also with a full tray: a second chance may follow. Of a board that was won nothing stays.
void NoteBoard(const TileBoard& board, SavedBoard& notes);

// The same board, with its tray and what can be undone; its combo begins anew. None when the notes do not fit the tiles' places
// or the deck, as may be after new content.
std::optional<TileBoard> RecallBoard(const SavedBoard& notes, const Deck& deck, std::shared_ptr<const TileStack> stack);

}  // namespace Taplo
