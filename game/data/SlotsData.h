// The slot machine's record.
#pragma once

#include "game/data/Counter.h"
#include "game/data/DailyRecord.h"

namespace Taplo {

class SlotsData : public DailyRecord {
public:
    static std::unique_ptr<SlotsData> CreateInstance() { return LoadOrCreate<SlotsData>(); }

    std::int32_t TodayGetIADCount = 0;  // spins today
    std::int32_t Count = 0;             // spins ever
    std::int32_t RewardCount = 0;       // kept for the files that have it

    void RecordSpin() {
        Counter::Add(Count);
        Counter::Add(TodayGetIADCount);
        Save();
    }

private:
    void OnNewDay() override { TodayGetIADCount = 0; }
    void Fields(SavedFields& fields) override {
        fields("_version", _version)("_nextDayTime", NextDayTime)("_todayGetIADCount", TodayGetIADCount);
        fields("_count", Count)("_rewardCount", RewardCount);
    }
};

}  // namespace Taplo
