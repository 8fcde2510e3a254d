#include "game/tilematch/rules/SimplePlayer.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Taplo {

TileId SimplePlayer::Choose(const TileBoard& board) {
    Look(board);
    return _free[Best(board)];
}

// Thousands of games are played for a single deal: what is free is kept up to date instead of looked for at each pick.
bool SimplePlayer::Wins(TileBoard board) {
    Look(board);
    while (board.State() == BoardState::Playing) {
        const TileId tile = std::exchange(_free[Best(board)], _free.back());
        _free.pop_back();
        board.Tap(tile);
        for (TileId below : board.Stack().Below(tile))
            if (board.IsFree(below)) _free.push_back(below);
    }
    return board.State() == BoardState::Won;
}

void SimplePlayer::Look(const TileBoard& board) {
    _free.clear();
    for (TileId tile = 0; tile < board.TileCount(); ++tile)
        if (board.IsFree(tile)) _free.push_back(tile);
}

std::size_t SimplePlayer::Best(const TileBoard& board) {
    using Kinds = std::array<std::uint8_t, TileBoard::kMostKinds>;
    const auto kindOf = [&](TileId tile) { return std::size_t(board.Kind(tile)); };
    Kinds held{}, free{};
    for (TileId tile : board.Tray()) ++held[kindOf(tile)];
    for (TileId tile : _free) ++free[kindOf(tile)];

    Kinds help;  // towards a triple
    const int slots = board.FreeSlots();
    for (std::size_t kind = 0; kind < help.size(); ++kind) {
        const int lacking = 3 - held[kind];
        const bool isInReach = free[kind] >= lacking && lacking <= slots;
        help[kind] = std::uint8_t(isInReach ? 2 + held[kind] : held[kind] > 0);
    }
    int most = 0;
    for (TileId tile : _free) most = std::max<int>(most, help[kindOf(tile)]);

    _chosen.resize(_free.size());
    std::size_t count = 0;  // grows without a branch, which would mostly be guessed wrong
    for (std::size_t place = 0; place < _free.size(); ++place) {
        _chosen[count] = place;
        count += help[kindOf(_free[place])] == most;
    }
    _chosen.resize(count);
    const bool looksBelow = _style == Style::Careful && _dice.Whole(0, 1) == 1;  // nobody does so every time
    if (looksBelow) KeepWhatUncoversMost(board);
    return _chosen[std::size_t(_dice.Whole(0, std::int64_t(_chosen.size()) - 1))];
}

void SimplePlayer::KeepWhatUncoversMost(const TileBoard& board) {
    int most = 0;
    std::size_t kept = 0;
    for (std::size_t place : _chosen) {
        int uncovered = 0;
        for (TileId below : board.Stack().Below(_free[place]))
            uncovered += board.IsOnBoard(below) && board.CoverCount(below) == 1;
        if (uncovered < most) continue;
        if (uncovered > most) kept = 0;
        most = uncovered;
        _chosen[kept++] = place;
    }
    _chosen.resize(kept);
}

}  // namespace Taplo
