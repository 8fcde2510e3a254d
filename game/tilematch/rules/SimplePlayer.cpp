#include "game/tilematch/rules/SimplePlayer.h"

#include <array>

namespace Taplo {

TileId SimplePlayer::Choose(const TileBoard& board) {
    std::array<std::uint8_t, 256> inTray{}, free{};
    for (TileId tile : board.Tray()) ++inTray[std::size_t(board.Kind(tile))];
    for (TileId tile = 0; tile < board.TileCount(); ++tile)
        if (board.IsFree(tile)) ++free[std::size_t(board.Kind(tile))];

    const bool looksBelow = _style == Style::Careful && _random.Whole(0, 1) == 1;  // nobody does so every time

    // How much a tile helps towards a triple, and then how many others wait for it to go.
    const auto appealOf = [&](TileId tile) {
        const auto kind = std::size_t(board.Kind(tile));
        const int held = inTray[kind], lacking = 3 - held;
        const bool isInReach = free[kind] >= lacking && lacking <= board.FreeSlots();
        const int help = isInReach ? 2 + held : held > 0 ? 1 : 0;
        int appeal = help * 1000;
        if (looksBelow)
            for (TileId below : board.Stack().Below(tile)) appeal += board.IsOnBoard(below) && board.CoverCount(below) == 1;
        return appeal;
    };
    TileId best = kNoTile;
    int bestAppeal = -1, equals = 0;
    for (TileId tile = 0; tile < board.TileCount(); ++tile) {
        if (!board.IsFree(tile)) continue;
        const int appeal = appealOf(tile);
        if (appeal < bestAppeal) continue;
        equals = appeal == bestAppeal ? equals + 1 : 1;
        bestAppeal = appeal;
        if (equals == 1 || _random.Whole(1, equals) == 1) best = tile;  // each of the equals is as likely
    }
    return best;
}

bool SimplePlayer::Wins(TileBoard board) {
    while (board.State() == BoardState::Playing) board.Tap(Choose(board));
    return board.State() == BoardState::Won;
}

bool SimplePlayer::CanWin(const TileBoard& board, engine::Random& random) {
    constexpr int kTries = 50;
    SimplePlayer player(Style::Careful, random);
    for (int attempt = 0; attempt < kTries; ++attempt)
        if (player.Wins(board)) return true;
    return false;
}

}  // namespace Taplo
