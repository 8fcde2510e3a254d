// What the shop's prices make of the play currencies and boosters.
#pragma once

#include <array>
#include <map>
#include <vector>

#include "game/config/ShopCfg.h"

namespace Taplo {

class Economy {
public:
    explicit Economy(const ShopCfg& shop);

    // An unhurried player matches five triples a minute, 300 diamonds each.
    static constexpr int kMinuteOfPlay = 1500;
    // With all that comes along the way but adverts. "./workbench economy" counts it.
    static constexpr int kHourOfPlay = 250'000;

    // In diamonds: a currency by what the same booster costs in it, a booster by its price. One slip in the table changes
    // nothing, since the others outvote it. 0 when nothing tells.
    double WorthOf(RewardType type) const;
    // What is left of the price after buying the row and changing the goods back as cleverly as possible: 0.8 is a loss of a
    // fifth, above 1 the shop gives money away.
    double ReturnOf(const ShopCfgEntry& row) const;

    static bool IsCurrency(RewardType type);
    static bool IsBooster(RewardType type);
    static double Median(std::vector<double> values);  // 0 when there are none

private:
    static constexpr std::size_t kCurrencies = 3;
    static std::size_t IndexOf(RewardType currency) { return std::size_t(currency) - 1; }

    std::map<RewardType, double> _worth;
    std::array<std::array<double, kCurrencies>, kCurrencies> _exchange{};  // how much of the second one of the first buys
};

}  // namespace Taplo
