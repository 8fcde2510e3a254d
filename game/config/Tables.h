// All configuration tables of the game, except the texts.
#pragma once

#include "game/config/BoxCfg.h"
#include "game/config/CheckInCfg.h"
#include "game/config/CheckPointCfg.h"
#include "game/config/DailyTaskCfg.h"
#include "game/config/FlyGiftCfg.h"
#include "game/config/FragmentCfg.h"
#include "game/config/NiudanCfg.h"
#include "game/config/PurchaseCfg.h"
#include "game/config/ScrapingCardCfg.h"
#include "game/config/ShopCfg.h"
#include "game/config/SlotsCfg.h"
#include "game/config/TurnplateCfg.h"

namespace Taplo {

// Teaches the asset system to read them. The game's start does it.
void RegisterTables(engine::Assets& assets);

}  // namespace Taplo
