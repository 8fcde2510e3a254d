// The board's own signals: the board says what has happened, and the tiles whom it concerns show it.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"

namespace Taplo {

class TileInGame;

template <class... Args>
class Signal {
public:
    using Handler = engine::Callback<void(Args...)>;

    void Add(Handler handler) { _handlers.push_back(handler); }
    void Remove(const Handler& handler) {
        const auto found = std::ranges::find(_handlers, handler);
        if (found == _handlers.end()) return;
        if (_raises == 0)
            _handlers.erase(found);
        else
            *found = {};  // it goes when nobody is being told any more
    }

    // In the order in which they were added; those who come meanwhile hear the next one.
    void Raise(Args... args) {
        ++_raises;
        for (std::size_t i = 0, count = _handlers.size(); i < count; ++i)
            if (const Handler handler = _handlers[i]) handler(args...);
        if (--_raises == 0) std::erase_if(_handlers, [](const Handler& handler) { return !handler; });
    }

    int Count() const { return int(_handlers.size()); }

private:
    std::vector<Handler> _handlers;
    int _raises = 0;
};

// A pick that is taken back, and where its tile lay.
struct MoveRecord {
    float x = 0, y = 0;
    TileInGame* tile = nullptr;
};

class GameEventSystem : public engine::Component {
public:
    static inline engine::Ref<GameEventSystem> current;
    void Created() override { current = this; }

    // --- Slots count from the tray's left end, from 0 on ---
    Signal<TileInGame&, int> onSelectedTileMove;      // a tile has come into the tray: told of each that is there
    Signal<TileInGame&, int> onMatch_Destroy;         // one of three alike; they meet in this slot and vanish
    Signal<TileInGame&, int> onDestroy_RearrangeBar;  // some have left the tray: told of each that stays
    Signal<const MoveRecord&> onUndo;
    Signal<int, int> onRefresh;          // a shuffle takes up the layer with this lowest order; direction 0 to 2
    Signal<int, int> onBackFromRefresh;  // and lays it down again
    Signal<TileInGame&> onHint;          // a hint picks this tile

    void SelectedTileMove(TileInGame& tile, int slot) { onSelectedTileMove.Raise(tile, slot); }
    void Match_Destroy(TileInGame& tile, int slot) { onMatch_Destroy.Raise(tile, slot); }
    void RearrangeBar(TileInGame& tile, int slot) { onDestroy_RearrangeBar.Raise(tile, slot); }
    void Undo(const MoveRecord& pick) { onUndo.Raise(pick); }
    void Refresh(int layerBase, int direction) { onRefresh.Raise(layerBase, direction); }
    void BackFromRefresh(int layerBase, int direction) { onBackFromRefresh.Raise(layerBase, direction); }
    void Hint(TileInGame& tile) { onHint.Raise(tile); }
};

}  // namespace Taplo
