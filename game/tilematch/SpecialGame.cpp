#include "game/tilematch/SpecialGame.h"

#include <map>
#include <utility>

#include "game/tilematch/TileMatchGameModel.h"

namespace Taplo {

namespace {

std::map<TileCategory, SpecialGame::Entry>& Games() {
    static std::map<TileCategory, SpecialGame::Entry> games;
    return games;
}

engine::Task<> underWay;

engine::Task<> PlayAll() {
    TileMatchGameData& data = *TileMatchGameModel::GetInstance().data;
    while (!data.DueGames.empty()) {
        const auto tiles = TileCategory(data.DueGames.front());
        if (!SpecialGame::CanOpen(tiles)) co_return;  // later, then
        data.DueGames.erase(data.DueGames.begin());
        data.Save();
        const engine::Task<> playing = Games()[tiles].play();
        co_await playing.Ended();
    }
}

}  // namespace

SpecialGame::SpecialGame(TileCategory tiles, Entry game) : _tiles(tiles) { Games()[tiles] = std::move(game); }

SpecialGame::~SpecialGame() { Games().erase(_tiles); }

bool SpecialGame::CanOpen(TileCategory tiles) {
    const auto game = Games().find(tiles);
    return game != Games().end() && game->second.canOpen();
}

void SpecialGame::Win(TileCategory tiles) {
    TileMatchGameData& data = *TileMatchGameModel::GetInstance().data;
    data.SpecialLv = data.CurLv;
    data.DueGames.push_back(std::int32_t(tiles));
    data.Save();
}

engine::Task<> SpecialGame::PlayDue() {
    if (!underWay.IsPending()) underWay = PlayAll();
    return underWay;
}

}  // namespace Taplo
