// Milestones on the way through the levels. No feature reads them yet.
#pragma once

#include "game/config/Cfg.h"
#include "game/config/RewardType.h"

namespace Taplo {

struct CheckPointCfgEntry : EERowData {
    using EERowData::EERowData;
    int mId = Column("mId");
    std::string mName = Column("mName");
    int mLv = Column("mLv");
    RewardType mType = Column("mType");
    int mMinCount = Column("mMinCount");
    int mMaxCount = Column("mMaxCount");
    std::string mIcon = Column("mIcon");
};
struct CheckPointCfg : Cfg<CheckPointCfgEntry> {};

}  // namespace Taplo
