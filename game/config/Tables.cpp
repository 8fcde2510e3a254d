#include "game/config/Tables.h"

#include "game/framework/core/LoadHooks.h"

namespace Taplo {

namespace {

template <class... Tables>
void RegisterAll(engine::Assets& assets) {
    (RegisterTable<Tables>(assets), ...);
}

const LoadHook hook(LoadMoment::BeforeFirstScene, [] { RegisterTables(engine::The<engine::Assets>()); });

}  // namespace

void RegisterTables(engine::Assets& assets) {
    RegisterAll<BoxCfg, CheckInCfg, CheckPointCfg, DailyTaskCfg, FlyGiftCfg, FragmentCfg, NiudanCfg, PurchaseCfg, ScrapingCardCfg,
                ShopCfg, SlotsCfg, TurnplateCfg>(assets);
}

}  // namespace Taplo
