// The goods that the shop sells for play currencies, in the order of their cells. Icons lie in "Shop/ShopAtlas".
#pragma once

#include "game/config/Cfg.h"
#include "game/config/RewardType.h"

namespace Taplo {

struct ShopCfgEntry : EERowData {
    using EERowData::EERowData;
    int mId = Column("mId");
    int mCatalog = Column("mCatalog");
    std::string mName = Column("mName");
    RewardType mType = Column("mType");  // what the buyer receives, mCount of it
    int mCount = Column("mCount");
    RewardType mPriceType = Column("mPriceType");  // Coin, Diamond or Gold
    int mPrice = Column("mPrice");
    std::string mIcon = Column("mIcon");
};
struct ShopCfg : Cfg<ShopCfgEntry> {};

}  // namespace Taplo
