#include "game/config/PrizeDraw.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "engine/core/NumberText.h"
#include "game/framework/util/MathUtil.h"

namespace Taplo {

namespace {

// The asset check sees to it that what is left out here never gets into the game.
bool CanBeWon(const PrizeRow& row) { return row.mProbability > 0 && (row.mType == RewardType::Empty || row.mMinCount >= 1); }

Prize WithAmount(const std::shared_ptr<const PrizeRow>& row) {
    return {row, MathUtil::Random(row->mMinCount, std::max(row->mMinCount, row->mMaxCount))};
}

}  // namespace

std::vector<Prize> PrizesOf(std::string_view table, const PrizeRows& rows, int catalog) {
    std::vector<Prize> prizes;
    for (auto& row : rows)
        if (row->mCatalog == catalog && CanBeWon(*row)) prizes.push_back(WithAmount(row));
    if (!prizes.empty()) return prizes;

    const auto diamonds = std::ranges::find(rows, RewardType::Diamond, [](auto& row) { return row->mType; });
    if (diamonds != rows.end())
        prizes.push_back(WithAmount(*diamonds));
    else
        engine::LogError("{}: nothing can be won from catalogue {}", table, catalog);
    return prizes;
}

std::size_t PickPrize(const std::vector<Prize>& prizes) {
    float total = 0, sum = 0;
    for (auto& prize : prizes) total += prize.row->mProbability;
    const float drawn = MathUtil::Random(0.0f, total);
    const auto found = std::ranges::find_if(prizes, [&](auto& prize) { return (sum += prize.row->mProbability) >= drawn; });
    return std::size_t(std::min(found, prizes.end() - 1) - prizes.begin());
}

std::vector<std::string> ChancesOf(const std::vector<Prize>& prizes) {
    double total = 0, sum = 0, shown = 0;
    for (auto& prize : prizes) total += prize.row->mProbability;
    std::vector<std::string> chances;
    for (auto& prize : prizes) {
        sum += prize.row->mProbability;
        const double reached = std::round(sum / total * 10000);  // so that what is rounded off one is added to the next
        chances.push_back(engine::NumberText::WithPoint(fmt::format("{}%", (reached - shown) / 100)));
        shown = reached;
    }
    return chances;
}

}  // namespace Taplo
