// How prizes are drawn from the tables, with the player's chances as the weights say.
#pragma once

#include <algorithm>
#include <vector>

#include "game/config/Economy.h"
#include "game/config/PrizeRow.h"
#include "game/framework/util/MathUtil.h"

namespace Taplo {

// The item in whose share of the total weight the draw falls; null when there is none.
template <class Item, class Weight>
Item* PickByWeight(std::vector<Item>& items, Weight weightOf) {
    float total = 0, sum = 0;
    for (auto& item : items) total += weightOf(item);
    const float drawn = MathUtil::Random(0.0f, total);
    for (auto& item : items)
        if ((sum += weightOf(item)) >= drawn) return &item;
    return items.empty() ? nullptr : &items.back();
}

template <class Table>
std::vector<const typename Table::Entry*> PrizesOf(const Table& table, int catalog = 0) {
    std::vector<const typename Table::Entry*> prizes;
    for (auto& row : table.EntryList())
        if (row.mCatalog == catalog) prizes.push_back(&row);
    return prizes;
}

// The first row that pays diamonds, whatever its catalogue: it serves a table without prizes. Null when there is none.
template <class Table>
const typename Table::Entry* DiamondPrizeOf(const Table& table) {
    const auto found = std::ranges::find(table.EntryList(), RewardType::Diamond, &PrizeRow::mType);
    return found == table.EntryList().end() ? nullptr : &*found;
}

// A prize of catalogue 0; null when the table has nothing to give.
template <class Table>
const typename Table::Entry* DrawPrize(const Table& table) {
    auto prizes = PrizesOf(table);
    const auto* drawn = PickByWeight(prizes, [](const auto* row) { return row->mProbability; });
    return drawn ? *drawn : DiamondPrizeOf(table);
}

inline int DrawAmount(const PrizeRow& row) { return MathUtil::Random(row.mMinCount, std::max(row.mMinCount, row.mMaxCount)); }

// Slot machine and wheel show all their prizes, so they leave out what nobody can win. (The slot machine also has its rows of
// type Empty.)
inline bool CanBeWon(const PrizeRow& row) {
    return row.mCatalog == 1 && row.mProbability > 0 && Economy::IsCurrency(row.mType) && row.mMinCount >= 1;
}

}  // namespace Taplo
