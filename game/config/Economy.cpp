#include "game/config/Economy.h"

#include <algorithm>

namespace Taplo {

bool Economy::IsCurrency(RewardType type) {
    return type == RewardType::Coin || type == RewardType::Diamond || type == RewardType::Gold;
}

bool Economy::IsBooster(RewardType type) {
    return type == RewardType::Undo || type == RewardType::Hint || type == RewardType::Shuffle;
}

Economy::Economy(const ShopCfg& shop) {
    for (auto& row : shop.EntryList()) {
        if (!IsCurrency(row.mPriceType) || row.mPrice < 1 || row.mCount < 1) continue;
        const std::size_t from = IndexOf(row.mPriceType);
        if (IsCurrency(row.mType)) {
            double& best = _exchange[from][IndexOf(row.mType)];
            best = std::max(best, double(row.mCount) / row.mPrice);
        } else if (IsBooster(row.mType)) {
            const double price = double(row.mPrice) / row.mCount;
            _boosterPrice[from] = _boosterPrice[from] == 0 ? price : std::min(_boosterPrice[from], price);
        }
    }
}

double Economy::WorthOf(RewardType currency) const {
    const double price = _boosterPrice[IndexOf(currency)];
    return price == 0 ? 0 : _boosterPrice[IndexOf(RewardType::Diamond)] / price;
}

double Economy::ReturnOf(const ShopCfgEntry& row) const {
    if (!IsCurrency(row.mType) || !IsCurrency(row.mPriceType) || row.mPrice < 1) return 0;
    const std::size_t from = IndexOf(row.mType), to = IndexOf(row.mPriceType);
    double back = from == to ? 1 : _exchange[from][to];
    for (std::size_t over = 0; over < kCurrencies; ++over) back = std::max(back, _exchange[from][over] * _exchange[over][to]);
    return back * row.mCount / row.mPrice;
}

}  // namespace Taplo
