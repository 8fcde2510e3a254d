// What a spin of the slot machine can pay: the rows of catalogue 1. Icons lie in "Slots/SlotsAtlas".
#pragma once

#include "game/config/PrizeRow.h"

namespace Taplo {

struct SlotsCfgEntry : PrizeRow {
    using PrizeRow::PrizeRow;
};
struct SlotsCfg : Cfg<SlotsCfgEntry> {};

}  // namespace Taplo
