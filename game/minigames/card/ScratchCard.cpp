#include "game/minigames/card/ScratchCard.h"

#include <algorithm>

#include "game/framework/util/ListShuffle.h"
#include "game/framework/util/MathUtil.h"

namespace Taplo {

std::vector<ScratchCell> ScratchCard::Deal(const Prize& prize) {
    constexpr std::int32_t kUsualLeast = 100;
    const std::int32_t least = std::min(kUsualLeast, prize.amount / kCells);
    std::int32_t rest = prize.amount - kCells * least;
    std::vector<ScratchCell> cells;
    for (int i = 1; i < kCells; ++i) {
        const std::int32_t more = rest > 0 ? MathUtil::Random(1, rest) : 0;
        cells.push_back({prize.row->mType, least + more});
        rest -= more;
    }
    cells.push_back({prize.row->mType, least + rest});
    return ListShuffle::Shuffle(cells);
}

}  // namespace Taplo
