// The prize wheel's record.
#pragma once

#include "game/data/Counter.h"
#include "game/data/DailyRecord.h"

namespace Taplo {

class TurnplateData : public DailyRecord {
public:
    static std::unique_ptr<TurnplateData> CreateInstance() { return LoadOrCreate<TurnplateData>(); }

    bool IsFirst = true;     // it was never turned
    std::int32_t Count = 0;  // turns today

    void RecordSpin() {
        IsFirst = false;
        Counter::Add(Count);
        Save();
    }

private:
    void OnNewDay() override { Count = 0; }
    void Fields(SavedFields& fields) override {
        fields("_version", _version)("_isFirst", IsFirst)("_nextDayTime", NextDayTime)("_count", Count);
    }
};

}  // namespace Taplo
