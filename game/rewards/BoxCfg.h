// What a suitcase can hold: the rows of catalogue 0, diamonds or, behind an advert, BoxDiamond.
#pragma once

#include "game/config/PrizeRow.h"

namespace Taplo {

struct BoxCfgEntry : PrizeRow {
    using PrizeRow::PrizeRow;
};
struct BoxCfg : Cfg<BoxCfgEntry> {};

}  // namespace Taplo
