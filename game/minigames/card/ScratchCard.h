// The nine fields of a Surprise Card. Together they are what its row of the table pays.
#pragma once

#include <cstdint>
#include <vector>

#include "game/config/PrizeDraw.h"

namespace Taplo {

struct ScratchCell {
    RewardType type = RewardType::Empty;
    std::int32_t amount = 0;
};

struct ScratchCard {
    static constexpr int kCells = 9;

    // Shares the prize out: one field may hold much, and others little.
    static std::vector<ScratchCell> Deal(const Prize& prize);
};

}  // namespace Taplo
