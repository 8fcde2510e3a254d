// The capsule gacha's record.
#pragma once

#include "game/config/RewardType.h"
#include "game/data/Counter.h"
#include "game/data/DailyRecord.h"

namespace Taplo {

class GachaData : public DailyRecord {
public:
    static constexpr std::int32_t kDailyCapsules = 5;

    static std::unique_ptr<GachaData> CreateInstance() { return LoadOrCreate<GachaData>(); }
    std::string DataPath() const override { return "NiuDanData"; }

    bool IsFirst = true;     // no capsule was ever rolled
    std::int32_t Count = 0;  // capsules rolled today
    std::int32_t MaxCount = kDailyCapsules;

    // What is in the rolled capsule, until it was handed out: also when the game ends before that.
    RewardType PrizeType = RewardType::Empty;
    std::int32_t PrizeAmount = 0;

    std::int32_t LeftCount() const { return Counter::Left(MaxCount, Count); }

    void RecordRoll(RewardType type, std::int32_t amount) {
        PrizeType = type;
        PrizeAmount = amount;
        IsFirst = false;
        Counter::Add(Count);
        Save();
    }
    void MarkHandedOut() {
        PrizeType = RewardType::Empty;
        PrizeAmount = 0;
        Save();
    }

private:
    void OnLoaded() override {
        DailyRecord::OnLoaded();
        MaxCount = kDailyCapsules;
    }
    void OnNewDay() override { Count = 0; }
    void Fields(SavedFields& fields) override {
        fields("_version", _version)("_isFirst", IsFirst)("_nextDayTime", NextDayTime)("_count", Count)("_maxCount", MaxCount);
        auto prizeType = std::int32_t(PrizeType);
        fields("_prizeType", prizeType)("_prizeAmount", PrizeAmount);
        PrizeType = RewardType(prizeType);
    }
};

}  // namespace Taplo
