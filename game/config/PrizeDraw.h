// How prizes are drawn from the tables, with the player's chances as the weights say.
//
//     const Prize prize = DrawPrize<NiudanCfg>();            // from catalogue 0
//     const auto sectors = PrizesOf<TurnplateCfg>(1);        // or all that a wheel shows, each with an amount of its own,
//     const Prize& winner = sectors[PickPrize(sectors)];     // and one of them
//
// A feature whose table has no prizes stays closed: there is nothing to draw.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/config/PrizeRow.h"
#include "game/framework/core/CfgManager.h"

namespace Taplo {

struct Prize {
    std::shared_ptr<const PrizeRow> row;  // null when the table has nothing to give
    std::int32_t amount = 0;

    explicit operator bool() const { return row != nullptr; }
};

using PrizeRows = std::vector<std::shared_ptr<const PrizeRow>>;
std::vector<Prize> PrizesOf(std::string_view table, const PrizeRows& rows, int catalog);

// What can be won from a catalogue, in the order of the table. A catalogue without prizes gives the table's first diamonds.
template <class Table>
std::vector<Prize> PrizesOf(int catalog = 0) {
    PrizeRows rows;
    if (const auto table = engine::The<CfgManager>().GetCfg<Table>())
        for (auto& row : table->EntryList()) rows.emplace_back(table, &row);
    return PrizesOf(engine::ShortTypeName<Table>(), rows, catalog);
}

// The position of the prize in whose share of the total weight the draw falls. There must be one.
std::size_t PickPrize(const std::vector<Prize>& prizes);

// How likely each is, for the player to read: "16%". What is shown adds up to 100.
std::vector<std::string> ChancesOf(const std::vector<Prize>& prizes);

template <class Table>
Prize DrawPrize(int catalog = 0) {
    const auto prizes = PrizesOf<Table>(catalog);
    return prizes.empty() ? Prize() : prizes[PickPrize(prizes)];
}

}  // namespace Taplo
