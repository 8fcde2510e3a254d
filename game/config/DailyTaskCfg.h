// The daily tasks, in the order of their list.
#pragma once

#include "game/config/Cfg.h"

namespace Taplo {

struct DailyTaskCfgEntry : EERowData {
    using EERowData::EERowData;
    std::string ID = Column("ID");    // saved with the player's progress
    std::string des = Column("des");  // key of the description, which also says what counts
    int value = Column("value");      // how many complete the task
    int active = Column("active");    // the activity points that it gives
};
struct DailyTaskCfg : Cfg<DailyTaskCfgEntry> {};

}  // namespace Taplo
