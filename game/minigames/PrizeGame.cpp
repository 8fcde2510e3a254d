#include "game/minigames/PrizeGame.h"

#include "game/framework/core/Dador.h"

namespace Taplo {

GameOfChance* GameOfChance::Find(std::string_view name) {
    for (IFeatureManager* manager : IFeatureManager::All())
        if (auto* game = dynamic_cast<GameOfChance*>(manager); game && game->name == name) return game;
    return nullptr;
}

engine::Task<> GameOfChance::ShowPage() const { return PageManager::UntilClosed(Dador::OpenPage(_pagePath)); }

}  // namespace Taplo
