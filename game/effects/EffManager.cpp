#include "game/effects/EffManager.h"

#include "engine/scene/ComponentType.h"
#include "game/effects/EffAddNum.h"
#include "game/framework/core/Dador.h"
#include "game/framework/core/StartUp.h"
#include "game/ui/node/Pool.h"

namespace Taplo {

static const auto type = engine::Describe<EffManager>("EffManager")
                             .Field("bonusAwardCoin", &EffManager::bonusAwardCoin)
                             .Field("bonusAwardDiamond", &EffManager::bonusAwardDiamond)
                             .Field("tripleAward", &EffManager::tripleAward);

static const StartUp step(StartStep::Effects, []() -> Task<> {
    const auto made = co_await Dador::LoadAssetAsync<engine::Template>("GameScene/EffManager");
    if (!made) throw std::runtime_error("the texts of bonuses are missing");
    made->Build(The<PageManager>().PageRoot());
});

void EffManager::Show(Pool& texts, int amount, engine::Vec2 place, float rise) {
    static_cast<EffAddNum&>(texts.Create(&Object())).ShowText(place, amount, place + engine::Vec2{0, rise});
}

}  // namespace Taplo
