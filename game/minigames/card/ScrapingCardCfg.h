// The kinds of scratch card, coins or diamonds: the rows of catalogue 0. The amount is that of the whole card.
#pragma once

#include "game/config/PrizeRow.h"

namespace Taplo {

struct ScrapingCardCfgEntry : PrizeRow {
    using PrizeRow::PrizeRow;
};
struct ScrapingCardCfg : Cfg<ScrapingCardCfgEntry> {};

}  // namespace Taplo
