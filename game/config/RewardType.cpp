#include "game/config/RewardType.h"

template <>
const engine::EnumNames<Taplo::RewardType>& engine::NamesOf<Taplo::RewardType>() {
    using enum Taplo::RewardType;
    static const EnumNames<Taplo::RewardType> names{
        {"Empty", Empty},       {"Coin", Coin},
        {"Diamond", Diamond},   {"Gold", Gold},
        {"Point", Point},       {"Ticket", Ticket},
        {"Slots777", Slots777}, {"CollectItem", CollectItem},
        {"BoxCoin", BoxCoin},   {"BoxDiamond", BoxDiamond},
        {"Dice", Dice},         {"InteractiveAdItem", InteractiveAdItem},
        {"Fragment", Fragment}, {"Undo", Undo},
        {"Hint", Hint},         {"Shuffle", Shuffle},
    };
    return names;
}
