// The games that three alike special tiles open. Each enters itself beside its own code, and from then on levels deal its tiles:
//
//     static const SpecialGame wheel(TileCategory::Wheel, &TurnplateManager::GetInstance);
//
// A game is due from its triple on until its own record holds the prize; both changes reach the disk together. So whenever the
// player leaves, the game opens again or its prize is paid. The manager needs only these:
//
//     bool IsInit() const;
//     bool IsPlaying() const;  // the player has opened it himself: what tiles have won comes after that
//     PrizeRecord& Draw();    // decides the prize and notes it in the record, which it returns
//     engine::Task<> Play();  // shows what was drawn, and completes when the player is done with it
#pragma once

#include <functional>

#include "engine/loop/Task.h"
#include "game/data/PrizeRecord.h"
#include "game/data/TileCategory.h"

namespace Taplo {

class SpecialGame {
public:
    struct Entry {
        std::function<bool()> canOpen, isPlaying;
        std::function<PrizeRecord&()> draw;
        std::function<engine::Task<>()> play;
    };
    template <class Manager>
    SpecialGame(TileCategory tiles, Manager& (*manager)())
        : SpecialGame(tiles, Entry{[=] { return manager().IsInit(); }, [=] { return manager().IsPlaying(); },
                                   [=]() -> PrizeRecord& { return manager().Draw(); }, [=] { return manager().Play(); }}) {}
    ~SpecialGame();

    static bool CanOpen(TileCategory tiles);

    // A triple has won its game. It is remembered until it opens, also when the player leaves before.
    static void Win(TileCategory tiles);
    // Everything that was won, one after the other, each when no pop-up is in its way. Completes when nothing is left.
    static engine::Task<> PlayDue();
    static bool IsComing();  // one was won and has not ended yet

private:
    SpecialGame(TileCategory tiles, Entry game);

    TileCategory _tiles;
};

}  // namespace Taplo
