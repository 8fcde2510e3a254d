// What one prize is and how likely it is: the row of every table from which a feature draws or pays.
#pragma once

#include "game/config/Cfg.h"
#include "game/config/RewardType.h"

namespace Taplo {

struct PrizeRow : EERowData {
    using EERowData::EERowData;
    int mId = Column("mId");
    int mCatalog = Column("mCatalog");  // which rows of the table a feature uses
    std::string mName = Column("mName");
    RewardType mType = Column("mType");
    float mProbability = Column("mProbability");  // a weight, relative to the other rows
    int mMinCount = Column("mMinCount");          // the amount, both ends included
    int mMaxCount = Column("mMaxCount");
    std::string mIcon = Column("mIcon");
};

}  // namespace Taplo
