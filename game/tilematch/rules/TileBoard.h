// The board in play and its tray, without their picture: every deed is decided at once, and what happened is returned
// so that it can be shown at leisure.
//
//     TileBoard board = Deal(stack, Deck::OfLevel(level, canOpen), dice);
//     if (const PickResult pick = board.Tap(tile)) {
//         Fly(pick.tile, pick.slot);                        // the others in the tray make room
//         for (TileId gone : pick.triple) Vanish(gone);     // once it has arrived; they take no place any more
//         if (pick.state == BoardState::Won) ...
//     }
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/Random.h"
#include "game/data/TileCategory.h"
#include "game/tilematch/rules/Combo.h"
#include "game/tilematch/rules/TileRow.h"
#include "game/tilematch/rules/TileStack.h"

namespace Taplo {

enum class BoardState { Playing, Won, Lost };

struct PickResult {
    TileId tile = kNoTile;
    int slot = 0;                              // where it goes in the tray, beside its likes
    int alike = 0;                             // of its kind in the tray, with this one
    TileRow triple;                            // the three alike that vanish, in the tray's order; mostly empty
    TileCategory type = TileCategory::Normal;  // of the triple
    int combo = 0;                             // triples in a row, with this one; ComboWord::Of knows what to say
    int points = 0;                            // for the triple
    BoardState state = BoardState::Playing;    // after the pick

    explicit operator bool() const { return tile != kNoTile; }  // false when the tile could not be picked
};

class TileBoard {
public:
    static constexpr int kTraySlots = TileRow::kMost;
    static constexpr int kMostKinds = 16;  // numbered from 0

    // One kind for each tile; those of kind 0 are of the special type.
    TileBoard(std::shared_ptr<const TileStack> stack, std::vector<std::uint8_t> kinds,
              TileCategory special = TileCategory::Normal);

    // --- What there is to see ---
    int TileCount() const { return int(_tiles.size()); }  // at first
    int TilesLeft() const { return _tilesLeft; }          // on the board and in the tray
    int TilesGone() const { return TileCount() - TilesLeft(); }
    int Kind(TileId tile) const { return At(tile).kind; }
    TileCategory TileType(TileId tile) const { return Kind(tile) == 0 ? _special : TileCategory::Normal; }
    TileCategory Special() const { return _special; }
    bool IsOnBoard(TileId tile) const { return At(tile).place == Place::Board; }
    bool IsGone(TileId tile) const { return At(tile).place == Place::Gone; }
    // Nothing lies on it. It may change for the tiles below one that was picked or undone.
    bool IsFree(TileId tile) const { return IsOnBoard(tile) && At(tile).covers == 0; }
    int CoverCount(TileId tile) const { return At(tile).covers; }  // tiles that lie on it now
    const TileRow& Tray() const { return _tray; }
    const TileRow& Picks() const { return _picks; }  // the same tiles, the oldest pick first
    int FreeSlots() const { return kTraySlots - _tray.Count(); }
    const Combo& CurrentCombo() const { return _combo; }
    const TileStack& Stack() const { return *_stack; }
    BoardState State() const {
        return _tilesLeft == 0 ? BoardState::Won : FreeSlots() == 0 ? BoardState::Lost : BoardState::Playing;
    }

    // --- What can be done ---
    void SetKind(TileId tile, std::uint8_t kind) { _tiles[std::size_t(tile)].kind = kind; }  // while a board is laid out
    void Clear(TileId tile);                                                                 // likewise: it has gone before
    PickResult Tap(TileId tile) { return IsFree(tile) ? Take(tile) : PickResult(); }
    PickResult Take(TileId tile);  // for hints and guides: also a covered one

    // The newest pick that is still in the tray goes back to where it was, also when the board was lost.
    bool CanUndo() const { return !_picks.IsEmpty(); }
    TileId Undo();  // kNoTile when there is none

    // The faces on the board change places so that a careful player mostly wins from here; the types go with the faces, the
    // tray stays. It cannot help when nothing covered would come up, or the tray has no room for any triple.
    bool CanShuffle() const;
    bool Shuffle(engine::Dice& dice);  // false when it cannot

    // The tiles that complete a triple, to be taken in this order: one that lacks the fewest, since a full tray needs it most.
    // Empty when the tray has no room for any.
    TileRow FindHint() const;

private:
    enum class Place : std::uint8_t { Board, Tray, Gone };
    struct Tile {
        std::uint8_t kind;
        Place place;
        std::uint16_t covers;  // tiles on the board that lie on it
    };
    const Tile& At(TileId tile) const { return _tiles[std::size_t(tile)]; }
    void Move(TileId tile, Place to);

    std::shared_ptr<const TileStack> _stack;
    std::vector<Tile> _tiles;
    TileCategory _special;
    TileRow _tray, _picks;
    int _tilesLeft;
    Combo _combo;
};

}  // namespace Taplo
