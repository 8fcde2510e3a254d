#include "game/data/PrizeRecord.h"

#include "engine/core/Log.h"
#include "game/data/Counter.h"
#include "game/data/PlayerPrefsData.h"

namespace Taplo {

void PrizeRecord::NotePrize(RewardType type, std::int32_t amount) {
    PayPrize();
    if (HasPrize()) engine::LogError("{}: a prize of type {} cannot be paid", DataPath(), int(PrizeType));
    PrizeType = type;
    PrizeAmount = amount;
    Save();
}

void PrizeRecord::MultiplyPrize(int tenths) {
    PrizeAmount = Counter::Sum(0, std::int64_t(PrizeAmount) * tenths / 10);
    Save();
}

void PrizeRecord::PayPrize(float delay) {
    if (HasPrize() && PlayerPrefsData::Add(PrizeType, PrizeAmount, delay)) ClearPrize();
}

void PrizeRecord::CountOpened() {
    if (std::int32_t* opened = OpenedToday()) Counter::Add(*opened);
    Save();
}

void PrizeRecord::PutBack() {
    if (std::int32_t* opened = OpenedToday(); opened && *opened > 0) --*opened;  // 0 when midnight has passed
    ClearPrize();
}

void PrizeRecord::ClearPrize() {
    PrizeType = RewardType::Empty;
    PrizeAmount = 0;
    Save();
}

void PrizeRecord::OnLoaded() {
    DailyRecord::OnLoaded();
    if (_version != 0) PayPrize();
}

void PrizeRecord::Fields(SavedFields& fields) {
    DailyRecord::Fields(fields);
    fields("_prizeType", PrizeType)("_prizeAmount", PrizeAmount);
}

}  // namespace Taplo
