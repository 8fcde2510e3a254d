// The rewards of the seven-day check-in: mName is "Day1" to "Day7", mMaxCount what the day pays. Icons lie in
// "CheckIn/AtlasTexture".
#pragma once

#include "game/config/PrizeRow.h"

namespace Taplo {

struct CheckInCfgEntry : PrizeRow {
    using PrizeRow::PrizeRow;
};
struct CheckInCfg : Cfg<CheckInCfgEntry> {};

}  // namespace Taplo
