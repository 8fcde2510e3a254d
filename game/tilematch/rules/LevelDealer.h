// Deals levels on a worker, so that no frame waits for a good deal. A level that is known early lies ready when it starts.
#pragma once

#include "engine/core/Task.h"
#include "game/tilematch/rules/LevelRules.h"
#include "game/tilematch/rules/MapConfig.h"
#include "game/tilematch/rules/TileBoard.h"

namespace Taplo {

class LevelDealer {
public:
    struct Dealt {
        engine::AssetPtr<MapConfig> map;
        TileBoard board;
    };

    void Prepare(const Deck& deck);              // begins, unless this very deck is already being dealt
    engine::Task<Dealt> Take(const Deck& deck);  // what was prepared, if it is this deck; each deal is handed out once

private:
    Deck _deck;
    engine::Task<Dealt> _dealing;
};

}  // namespace Taplo
