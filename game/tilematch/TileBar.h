// The tray as it shows: which tiles lie in it, and who makes room for whom. What may go there is decided by the rules, in
// whose eyes three alike are gone at once; here they keep their places until they have vanished, or others need them.
#pragma once

#include <span>
#include <vector>

#include "game/tilematch/TileInGame.h"

namespace Taplo {

class TileBar {
public:
    TileBar() { _tiles.reserve(2 * TileRow::kMost); }

    void AddTile(TileInGame& tile, int slot);                 // the slot counts only those that stay
    void RemoveTile(TileInGame& tile);                        // it was undone: the others close up
    void RemoveTiles(std::span<TileInGame* const> vanished);  // so they do here

    const std::vector<TileInGame*>& Tiles() const { return _tiles; }  // from the left
    void SetTint(float light);
    void ResetTint() { SetTint(1); }

private:
    void Tell(void (GameEventSystem::*signal)(TileInGame&, int));

    std::vector<TileInGame*> _tiles;
};

}  // namespace Taplo
