#include "game/tilematch/TripleReward.h"

#include "game/config/FixedPrizes.h"
#include "game/data/PlayerPrefsData.h"
#include "game/data/SpecialGame.h"
#include "game/effects/UIParticleMove.h"
#include "game/tilematch/TileMatchGameModel.h"

namespace Taplo {

constexpr float kFlight = 0.8f;  // seconds

void TripleReward::Pay(TileCategory tiles, float delay) {
    auto& model = TileMatchGameModel::GetInstance();
    if (tiles == TileCategory::Normal || tiles == TileCategory::Power) {
        const auto& prize = model.data->InBonusStatus() ? FixedPrizes::kBonusTriple : FixedPrizes::kTriple;
        return PlayerPrefsData::AddDiamond(prize.Draw(), true, delay + kFlight);
    }
    if (tiles == TileCategory::Niudan) model.UnlockNiudan();
    if (tiles == TileCategory::ScrapingCard) model.UnlockScratchCard();
    SpecialGame::Win(tiles);
}

void TripleReward::Fly(TileCategory tiles, engine::Vec2 from) {
    constexpr ItemType kIcons[] = {ItemType::Diamond, ItemType::Diamond, ItemType::Wheel, ItemType::NiuDan, ItemType::ScCard};
    const ItemType icon = kIcons[std::size_t(tiles)];
    UIParticleMove::FlySingleCoin(3, from, kFlight, icon, [] { SpecialGame::PlayDue().Forget(); });
}

}  // namespace Taplo
