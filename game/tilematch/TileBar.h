// The tray as it shows: which tiles lie in it, and who makes room for whom. What may go there is decided by the rules, in
// whose eyes whatever leaves it is gone at once; here it keeps its place until the player has seen it go, or others need that.
#pragma once

#include <span>
#include <vector>

#include "game/tilematch/TileInGame.h"

namespace Taplo {

class TileBar {
public:
    TileBar() { _tiles.reserve(2 * TileRow::kMost); }

    void AddTile(TileInGame& tile, int slot);             // the slot counts only those that stay
    void RemoveTile(TileInGame& tile);                    // it has gone: the others close up
    void RemoveTiles(std::span<TileInGame* const> gone);  // so they do here

    const std::vector<TileInGame*>& Tiles() const { return _tiles; }  // from the left
    void SetTint(float light);
    void ResetTint() { SetTint(1); }

private:
    void Tell(void (GameEventSystem::*signal)(TileInGame&, int));

    std::vector<TileInGame*> _tiles;
};

}  // namespace Taplo
