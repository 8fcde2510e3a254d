// Draws as often as it takes to tell whether a game pays what its list of chances says.
//
//     ExpectFairDraws(slots.Prizes(), [&] {
//         slots.Draw();
//         return slots.HitPrize();
//     });
#pragma once

#include <cmath>
#include <map>
#include <vector>

#include <gtest/gtest.h>

#include "game/config/PrizeDraw.h"
#include "tests/engine/Soak.h"

namespace Taplo {

template <class Draw>
void ExpectFairDraws(const std::vector<Prize>& prizes, const Draw& draw) {
    constexpr double kSpreads = 5;  // that chance allows
    const int draws = Soak::Rounds(50'000, 1'000'000);
    struct Drawn {
        double times = 0, amounts = 0;
    };
    std::map<int, Drawn> drawn;
    for (int i = 0; i < draws; ++i) {
        const Prize prize = draw();
        Drawn& each = drawn[prize.row->mId];
        ++each.times;
        each.amounts += prize.amount;
    }
    double total = 0;
    for (auto& prize : prizes) total += double(prize.row->mProbability);
    for (auto& prize : prizes) {
        const PrizeRow& row = *prize.row;
        SCOPED_TRACE(row.mName);
        const Drawn& each = drawn[row.mId];
        const double chance = double(row.mProbability) / total, width = row.mMaxCount - row.mMinCount + 1;
        EXPECT_NEAR(each.times, draws * chance, kSpreads * std::sqrt(draws * chance * (1 - chance)));
        EXPECT_NEAR(each.amounts / each.times, (row.mMinCount + row.mMaxCount) / 2.0,
                    kSpreads * width / std::sqrt(12 * each.times));
    }
}

}  // namespace Taplo
