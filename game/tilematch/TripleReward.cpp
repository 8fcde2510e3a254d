#include "game/tilematch/TripleReward.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "game/config/FixedPrizes.h"
#include "game/data/PlayerPrefsData.h"
#include "game/data/SpecialGame.h"
#include "game/effects/UIParticleMove.h"
#include "game/framework/core/Dador.h"
#include "game/tilematch/TileMatchGameModel.h"

namespace Taplo {

TripleReward TripleReward::Pay(TileCategory tiles, float delay) {
    auto& model = TileMatchGameModel::GetInstance();
    auto& random = The<engine::Random>();
    TripleReward reward;
    reward._tiles = tiles;
    for (float& seconds : reward._flights) seconds = random.Between(0.5f, 1.5f);

    if (tiles == TileCategory::Normal || tiles == TileCategory::Power) {
        int left = (model.data->InBonusStatus ? FixedPrizes::kBonusTriple : FixedPrizes::kTriple).Draw();
        int icons = int(reward._flights.size());
        for (float seconds : reward._flights) {
            const int part = left / icons--;
            PlayerPrefsData::AddDiamond(part, true, delay + seconds);
            left -= part;
        }
        return reward;
    }
    if (tiles == TileCategory::Niudan) model.UnlockNiudan();
    if (tiles == TileCategory::ScrapingCard) model.UnlockScratchCard();
    SpecialGame::Win(tiles);
    return reward;
}

void TripleReward::Fly(engine::Vec2 from) const {
    constexpr ItemType kIcons[] = {ItemType::Diamond, ItemType::Diamond, ItemType::Wheel, ItemType::NiuDan, ItemType::ScCard};
    const ItemType icon = kIcons[std::size_t(_tiles)];
    if (auto* layer = UIParticleMove::Instance.Get(); layer && layer->HasFlyEndPos())
        for (float seconds : _flights) layer->FlySingleCoin(1, from, seconds, false, icon, false, {});
    if (icon != ItemType::Diamond) Dador::DelayCall(std::ranges::max(_flights), [] { SpecialGame::PlayDue().Forget(); });
}

}  // namespace Taplo
