// What the player gets for watching an advert. Without an amount it is something else than a sum, such as a turn.
#pragma once

#include <cstdint>

#include "game/config/RewardType.h"

namespace Taplo {

struct AdPrize {
    RewardType type = RewardType::Empty;
    std::int64_t amount = 0;
};

}  // namespace Taplo
