// What the shop's prices make of the play currencies.
#pragma once

#include <array>

#include "game/config/ShopCfg.h"

namespace Taplo {

class Economy {
public:
    explicit Economy(const ShopCfg& shop);

    // An unhurried player matches five triples a minute, 300 diamonds each.
    static constexpr int kMinuteOfPlay = 1500;

    // In diamonds, by what a booster costs in either currency. 0 when no booster is sold for it.
    double WorthOf(RewardType currency) const;
    // What is left of the price after buying the row and changing the goods back as cleverly as possible: 0.8 is a loss of a
    // fifth, above 1 the shop gives money away.
    double ReturnOf(const ShopCfgEntry& row) const;

    static bool IsCurrency(RewardType type);
    static bool IsBooster(RewardType type);

private:
    static constexpr std::size_t kCurrencies = 3;
    static std::size_t IndexOf(RewardType currency) { return std::size_t(currency) - 1; }

    std::array<double, kCurrencies> _boosterPrice{};                       // of the cheapest one
    std::array<std::array<double, kCurrencies>, kCurrencies> _exchange{};  // how much of the second one of the first buys
};

}  // namespace Taplo
