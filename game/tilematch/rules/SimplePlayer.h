// Plays a board as people do, seeing only what they see: to find out how hard a deal is.
#pragma once

#include <vector>

#include "game/tilematch/rules/TileBoard.h"

namespace Taplo {

class SimplePlayer {
public:
    enum class Style {
        Careful,   // of equally good tiles, often takes the one that uncovers most
        Careless,  // takes any of them
    };

    SimplePlayer(Style style, engine::Dice& dice) : _style(style), _dice(dice) {}

    TileId Choose(const TileBoard& board);  // a free tile; the board is in play
    bool Wins(TileBoard board);             // plays it to its end

private:
    void Look(const TileBoard& board);
    std::size_t Best(const TileBoard& board);  // its place among the free tiles
    // Of those chosen, the ones that most others wait for.
    void KeepWhatUncoversMost(const TileBoard& board);

    Style _style;
    engine::Dice& _dice;
    std::vector<TileId> _free;
    std::vector<std::size_t> _chosen;  // places among the free tiles
};

}  // namespace Taplo
