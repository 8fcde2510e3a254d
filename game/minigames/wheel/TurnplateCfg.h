// What the prize wheel can pay: the eight rows of catalogue 1, one for each sector. Icons lie in "NormalRes/AtlasTexture".
#pragma once

#include "game/config/PrizeRow.h"

namespace Taplo {

struct TurnplateCfgEntry : PrizeRow {
    using PrizeRow::PrizeRow;
};
struct TurnplateCfg : Cfg<TurnplateCfgEntry> {};

}  // namespace Taplo
