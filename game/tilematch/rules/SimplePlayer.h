// Plays a board as people do, seeing only what they see: to find out whether a deal can be won and how hard a map is.
#pragma once

#include "game/tilematch/rules/TileBoard.h"

namespace Taplo {

class SimplePlayer {
public:
    enum class Style {
        Careful,   // of equally good tiles, takes the one that uncovers most
        Careless,  // takes any of them
    };

    SimplePlayer(Style style, engine::Random& random) : _style(style), _random(random) {}

    TileId Choose(const TileBoard& board);  // a free tile; the board is in play
    bool Wins(TileBoard board);             // plays it to its end

    // Whether a few careful games from here on are enough to win one.
    static bool CanWin(const TileBoard& board, engine::Random& random);

private:
    Style _style;
    engine::Random& _random;
};

}  // namespace Taplo
