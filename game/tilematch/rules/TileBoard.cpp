#include "game/tilematch/rules/TileBoard.h"

#include <algorithm>
#include <array>
#include <cassert>
#include <utility>

#include "game/tilematch/rules/Arrange.h"

namespace Taplo {

TileBoard::TileBoard(std::shared_ptr<const TileStack> stack, std::vector<std::uint8_t> kinds, TileCategory special)
    : _stack(std::move(stack)), _special(special), _tilesLeft(_stack->Count()) {
    assert(int(kinds.size()) == _stack->Count());
    _tiles.reserve(kinds.size());
    for (TileId tile = 0; tile < _stack->Count(); ++tile)
        _tiles.push_back({kinds[std::size_t(tile)], Place::Board, std::uint16_t(_stack->CoverCount(tile))});
}

void TileBoard::Move(TileId tile, Place to) {
    Place& place = _tiles[std::size_t(tile)].place;
    const int weight = (to == Place::Board) - (place == Place::Board);
    if (weight != 0)
        for (TileId below : _stack->Below(tile)) _tiles[std::size_t(below)].covers += std::uint16_t(weight);
    place = to;
}

void TileBoard::Clear(TileId tile) {
    Move(tile, Place::Gone);
    --_tilesLeft;
}

PickResult TileBoard::Take(TileId tile) {
    if (!IsOnBoard(tile) || FreeSlots() == 0) return {};

    PickResult pick;
    pick.tile = tile;
    TileRow alike;
    for (TileId other : _tray)
        if (Kind(other) == Kind(tile)) alike.Add(other);
    pick.slot = alike.IsEmpty() ? _tray.Count() : _tray.PlaceOf(alike[alike.Count() - 1]) + 1;
    Move(tile, Place::Tray);
    _tray.Insert(pick.slot, tile);
    _picks.Add(tile);
    alike.Add(tile);
    pick.alike = alike.Count();

    if (alike.Count() < 3) {
        _combo.Miss();
    } else {
        for (TileId gone : alike) {
            Move(gone, Place::Gone);
            _tray.Remove(gone);
            _picks.Remove(gone);
        }
        _tilesLeft -= alike.Count();
        pick.triple = alike;
        pick.type = TileType(tile);
        pick.points = _combo.Match();
        pick.combo = _combo.Count();
    }
    pick.state = State();
    return pick;
}

TileId TileBoard::Undo() {
    if (!CanUndo()) return kNoTile;
    const TileId tile = _picks[_picks.Count() - 1];
    _picks.Remove(tile);
    _tray.Remove(tile);
    Move(tile, Place::Board);
    _combo.ForgetMiss();
    return tile;
}

bool TileBoard::CanShuffle() const {
    std::array<bool, kMostKinds> isThere{};
    bool isAnyCovered = false;
    for (TileId tile = 0; tile < TileCount(); ++tile) {
        if (!IsOnBoard(tile)) continue;
        isThere[At(tile).kind] = true;
        isAnyCovered |= At(tile).covers > 0;
    }
    const bool areAllAlike = std::ranges::count(isThere, true) <= 1;
    // If one triple has room, the tray can take all of them: in some order the board can be won.
    return isAnyCovered && !areAllAlike && !FindHint().IsEmpty();
}

bool TileBoard::Shuffle(engine::Dice& dice) {
    if (!CanShuffle()) return false;
    constexpr Odds kGenerous{0.8f, 1};
    constexpr int kGames = 20;  // the screen waits for them
    Arrange(*this, kGenerous, kGames, dice);
    return true;
}

TileRow TileBoard::FindHint() const {
    constexpr int kAlike = 3;
    std::array<std::uint8_t, kMostKinds> inTray{};
    for (TileId tile : _tray) ++inTray[At(tile).kind];

    // The first tiles of each kind, up to those that it lacks.
    std::array<TileRow, kMostKinds> found;
    const auto lacking = [&](std::size_t kind) { return kAlike - inTray[kind]; };
    for (TileId tile = 0; tile < TileCount(); ++tile) {
        const std::size_t kind = At(tile).kind;
        if (IsOnBoard(tile) && found[kind].Count() < lacking(kind)) found[kind].Add(tile);
    }
    TileRow fewest;
    for (std::size_t kind = 0; kind < found.size(); ++kind) {
        const int count = found[kind].Count();
        if (count == lacking(kind) && count <= FreeSlots() && (fewest.IsEmpty() || count < fewest.Count())) fewest = found[kind];
    }
    return fewest;
}

}  // namespace Taplo
