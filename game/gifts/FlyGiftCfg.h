// How many diamonds a flying gift holds: the amounts of the first row.
#pragma once

#include "game/config/PrizeRow.h"

namespace Taplo {

struct FlyGiftCfgEntry : PrizeRow {
    using PrizeRow::PrizeRow;
};
struct FlyGiftCfg : Cfg<FlyGiftCfgEntry> {};

}  // namespace Taplo
