// The thirteen things whose fragments are collected, and after them the one that stands for any of the thirteen.
// A kind is known by its position, which equals mId. "Fragment/AtlasTexture" holds mIcon and, with "_1", its fragment.
#pragma once

#include "game/config/Cfg.h"
#include "game/config/RewardType.h"

namespace Taplo {

struct FragmentCfgEntry : EERowData {
    using EERowData::EERowData;
    int mId = Column("mId");
    int mCatalog = Column("mCatalog");
    std::string mName = Column("mName");  // shown, in the player's language
    RewardType mType = Column("mType");
    int mCount = Column("mCount");
    int mPrice = Column("mPrice");
    std::string mIcon = Column("mIcon");
};
struct FragmentCfg : Cfg<FragmentCfgEntry> {};

}  // namespace Taplo
