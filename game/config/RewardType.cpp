#include "game/config/RewardType.h"

engine::EnumNames<Taplo::RewardType>& Taplo::RewardNames() {
    using enum RewardType;
    static engine::EnumNames<RewardType> names{
        {"Empty", Empty},       {"Coin", Coin},
        {"Diamond", Diamond},   {"Gold", Gold},
        {"Point", Point},       {"Ticket", Ticket},
        {"Slots777", Slots777}, {"CollectItem", CollectItem},
        {"BoxCoin", BoxCoin},   {"BoxDiamond", BoxDiamond},
        {"Dice", Dice},         {"InteractiveAdItem", InteractiveAdItem},
        {"Fragment", Fragment},
    };
    return names;
}

template <>
const engine::EnumNames<Taplo::RewardType>& engine::NamesOf<Taplo::RewardType>() {
    return Taplo::RewardNames();
}
