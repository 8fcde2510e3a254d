// What the reward pages, the currency bar and the flying icons work with. Tables name prizes by RewardType.
#pragma once

#include <cstdint>

namespace Taplo {

enum class ItemType : std::int32_t {
    None = 0,
    Coin = 1,
    Diamond = 2,
    Gold = 3,
    Point = 4,
    ItemRefresh = 5,
    ItemHp = 6,
    ScCardFrag = 8,
    TurnplateFrag = 9,
    SevenSevenSeven = 10,
    Suitcase = 14,
    Power = 21,
    Wheel = 22,
    NiuDan = 23,
    ScCard = 24,
    Dice = 25,
    SuitcaseCoin = 26,
    SuitcaseDiamond = 27,
    ItemPower = 31,
    Fragment = 50,
};

}  // namespace Taplo
