// The games that three alike special tiles open. Each enters itself beside its own code, and from then on levels deal its tiles:
//
//     static const SpecialGame wheel(TileCategory::Wheel, {
//         .canOpen = [] { return TurnplateManager::GetInstance().IsInit(); },
//         .play = [] { return TurnplateManager::GetInstance().Play(); },  // completes when the player is done with it
//     });
#pragma once

#include <functional>

#include "engine/loop/Task.h"
#include "game/tilematch/rules/TileCategory.h"

namespace Taplo {

class SpecialGame {
public:
    struct Entry {
        std::function<bool()> canOpen;
        std::function<engine::Task<>()> play;
    };
    SpecialGame(TileCategory tiles, Entry game);
    ~SpecialGame();

    static bool CanOpen(TileCategory tiles);

    // A triple has won its game. It is remembered until it opens, also when the player leaves before.
    static void Win(TileCategory tiles);
    // Everything that was won, one after the other. Completes when nothing is left.
    static engine::Task<> PlayDue();

private:
    TileCategory _tiles;
};

}  // namespace Taplo
