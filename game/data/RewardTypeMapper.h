// From the prize that a table names to what the reward pages show.
#pragma once

#include "game/config/RewardType.h"
#include "game/data/ItemType.h"

namespace Taplo {

struct RewardTypeMapper {
    // None for everything that no reward page shows.
    static constexpr ItemType ToItemType(RewardType type) {
        switch (type) {
            case RewardType::Coin:
                return ItemType::Coin;
            case RewardType::Diamond:
                return ItemType::Diamond;
            case RewardType::Gold:
                return ItemType::Gold;
            case RewardType::Slots777:
                return ItemType::SevenSevenSeven;
            case RewardType::BoxCoin:
                return ItemType::SuitcaseCoin;
            case RewardType::BoxDiamond:
                return ItemType::SuitcaseDiamond;
            default:
                return ItemType::None;
        }
    }
};

}  // namespace Taplo
