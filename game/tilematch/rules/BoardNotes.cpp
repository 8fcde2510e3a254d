#include "game/tilematch/rules/BoardNotes.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

namespace Taplo {

void NoteBoard(const TileBoard& board, SavedBoard& notes) {
    const bool isOver = board.State() == BoardState::Won;
    notes.tiles.resize(isOver ? 0 : std::size_t(board.TileCount()));
    for (std::size_t tile = 0; tile < notes.tiles.size(); ++tile)
        notes.tiles[tile] =
            board.IsGone(TileId(tile)) ? SavedBoard::kGone : char(SavedBoard::kFirstKind + board.Kind(TileId(tile)));
    notes.picks.assign(board.Picks().begin(), isOver ? board.Picks().begin() : board.Picks().end());
    notes.special = board.Special();
}

std::optional<TileBoard> RecallBoard(const SavedBoard& notes, const Deck& deck, std::shared_ptr<const TileStack> stack) {
    if (int(notes.tiles.size()) != stack->Count() || notes.special != deck.special) return std::nullopt;
    std::vector<std::uint8_t> kinds;
    std::array<int, TileBoard::kMostKinds> alike{};
    for (const char letter : notes.tiles) {
        const int kind = letter == SavedBoard::kGone ? 0 : letter - SavedBoard::kFirstKind;
        if (kind < 0 || kind >= deck.kinds) return std::nullopt;
        alike[std::size_t(kind)] += letter != SavedBoard::kGone;
        kinds.push_back(std::uint8_t(kind));
    }
    if (std::ranges::any_of(alike, [](int tiles) { return tiles % 3 != 0; })) return std::nullopt;

    TileBoard board(std::move(stack), std::move(kinds), notes.special);
    for (TileId tile = 0; tile < board.TileCount(); ++tile)
        if (notes.tiles[std::size_t(tile)] == SavedBoard::kGone) board.Clear(tile);
    for (const TileId tile : notes.picks) {
        const bool isThere = tile >= 0 && tile < board.TileCount();
        if (!isThere || !board.Take(tile)) return std::nullopt;
    }
    return board.Picks().Count() == int(notes.picks.size()) && board.TilesLeft() > 0 ? std::optional(std::move(board))
                                                                                     : std::nullopt;
}

}  // namespace Taplo
