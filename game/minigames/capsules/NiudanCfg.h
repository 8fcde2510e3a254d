// What the capsule machine can pay: the rows of catalogue 0.
#pragma once

#include "game/config/PrizeRow.h"

namespace Taplo {

struct NiudanCfgEntry : PrizeRow {
    using PrizeRow::PrizeRow;
};
struct NiudanCfg : Cfg<NiudanCfgEntry> {};

}  // namespace Taplo
