// The record of the box awards: the gold that the reward pages gave.
#pragma once

#include "game/data/Counter.h"
#include "game/data/DailyRecord.h"

namespace Taplo {

class BoxAwardData : public DailyRecord {
public:
    static std::unique_ptr<BoxAwardData> CreateInstance() { return LoadOrCreate<BoxAwardData>(); }

    std::int32_t TodayGoldCount = 0;

    void CountGold(std::int64_t amount) {
        Counter::Add(TodayGoldCount, amount);
        Save();
    }

private:
    void OnNewDay() override { TodayGoldCount = 0; }
    void Fields(SavedFields& fields) override {
        fields("_version", _version)("_nextDayTime", NextDayTime)("_todayGoldCount", TodayGoldCount);
    }
};

}  // namespace Taplo
