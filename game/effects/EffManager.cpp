#include "game/effects/EffManager.h"

#include "engine/scene/ComponentType.h"
#include "game/effects/EffAddNum.h"
#include "game/effects/EffFlyStarEntity.h"
#include "game/framework/core/StartUp.h"
#include "game/ui/Dador.h"
#include "game/ui/node/Pool.h"

namespace Taplo {

static const auto type = engine::Describe<EffManager>("EffManager")
                             .Field("bonusAwardCoin", &EffManager::bonusAwardCoin)
                             .Field("bonusAwardDiamond", &EffManager::bonusAwardDiamond)
                             .Field("tripleAward", &EffManager::tripleAward)
                             .Field("stars", &EffManager::stars);

static const StartUp step(StartStep::Effects, []() -> Task<> {
    const auto made = co_await Dador::LoadAssetAsync<engine::Template>("GameScene/EffManager");
    if (!made) throw std::runtime_error("the texts of bonuses are missing");
    made->Build(The<PageManager>().PageRoot());
});

void EffManager::Show(Pool& texts, int amount, engine::Vec2 place, float rise) {
    static_cast<EffAddNum&>(texts.Create(&Object())).ShowText(place, amount, place + engine::Vec2{0, rise});
}

void EffManager::ShowStar(engine::Vec3 from, engine::Vec3 to) const {
    static_cast<EffFlyStarEntity&>(stars->Create(&Object())).Show(from, to);
}

bool EffManager::IsStarFlying() { return Ins && Ins->stars->Count() > 0; }

}  // namespace Taplo
