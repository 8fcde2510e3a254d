#include "game/tilematch/rules/TileBoard.h"

#include <algorithm>
#include <array>
#include <cassert>
#include <utility>

#include "game/tilematch/rules/SimplePlayer.h"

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

bool TileBoard::Shuffle(engine::Random& random) {
    std::vector<TileId> places;
    std::vector<std::uint8_t> kinds;
    for (TileId tile = 0; tile < TileCount(); ++tile) {
        if (!IsOnBoard(tile)) continue;
        places.push_back(tile);
        kinds.push_back(At(tile).kind);
    }
    if (std::adjacent_find(kinds.begin(), kinds.end(), std::not_equal_to<>()) == kinds.end()) return false;

    constexpr int kOrders = 20;  // a tray full of odd tiles may be beyond help
    for (int order = 0; order < kOrders; ++order) {
        random.Shuffle(std::span(kinds));
        for (std::size_t i = 0; i < places.size(); ++i) _tiles[std::size_t(places[i])].kind = kinds[i];
        if (SimplePlayer::CanWin(*this, random)) break;
    }
    return true;
}

TileRow TileBoard::FindHint() const {
    constexpr int kAlike = 3, kKinds = 256;
    std::array<std::uint8_t, kKinds> inTray{};
    for (TileId tile : _tray) ++inTray[At(tile).kind];

    // The first tiles of each kind, up to those that it lacks.
    std::array<TileRow, kKinds> found;
    int best = kKinds;
    for (TileId tile = 0; tile < TileCount(); ++tile) {
        const int kind = At(tile).kind, lacking = kAlike - inTray[std::size_t(kind)];
        TileRow& row = found[std::size_t(kind)];
        if (!IsOnBoard(tile) || lacking > FreeSlots() || row.Count() == lacking) continue;
        row.Add(tile);
        if (row.Count() == lacking) best = std::min(best, kind);
    }
    return best == kKinds ? TileRow() : found[std::size_t(best)];
}

}  // namespace Taplo
