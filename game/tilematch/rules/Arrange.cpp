#include "game/tilematch/rules/Arrange.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "game/tilematch/rules/SimplePlayer.h"

namespace Taplo {

namespace {

// Some order in which the tiles can be taken off the board, whatever is on them.
std::vector<TileId> WayThrough(const TileBoard& board, engine::Dice& dice) {
    std::vector<TileId> way;  // those already taken, then those that are free
    std::vector<int> covers;
    for (TileId tile = 0; tile < board.TileCount(); ++tile) {
        covers.push_back(board.CoverCount(tile));
        if (board.IsFree(tile)) way.push_back(tile);
    }
    for (std::size_t taken = 0; taken < way.size(); ++taken) {
        std::swap(way[taken], way[std::size_t(dice.Whole(std::int64_t(taken), std::int64_t(way.size()) - 1))]);
        for (TileId below : board.Stack().Below(way[taken]))
            if (board.IsOnBoard(below) && --covers[std::size_t(below)] == 0) way.push_back(below);
    }
    return way;
}

// The faces on the board, likes together. The tray can take them in this order, if any: what it waits for comes first.
std::vector<std::uint8_t> FacesInOrder(const TileBoard& board, engine::Dice& dice) {
    std::array<int, TileBoard::kMostKinds> held{}, left{};
    for (TileId tile : board.Tray()) ++held[std::size_t(board.Kind(tile))];
    for (TileId tile = 0; tile < board.TileCount(); ++tile) left[std::size_t(board.Kind(tile))] += board.IsOnBoard(tile);

    std::vector<std::uint8_t> faces, triples;
    for (int alike : {2, 1})
        for (std::size_t kind = 0; kind < held.size(); ++kind)
            if (held[kind] == alike) faces.insert(faces.end(), std::size_t(3 - alike), std::uint8_t(kind));
    for (std::size_t kind = 0; kind < left.size(); ++kind)
        triples.insert(triples.end(), std::size_t(left[kind] / 3), std::uint8_t(kind));
    dice.Shuffle(std::span(triples));
    for (std::uint8_t kind : triples) faces.insert(faces.end(), 3, kind);
    return faces;
}

// Faces that are taken one after the other end up to `spread` picks apart.
void Lay(TileBoard& board, const std::vector<std::uint8_t>& faces, float spread, engine::Dice& dice) {
    std::vector<std::pair<float, std::uint8_t>> order;
    for (std::uint8_t face : faces) order.emplace_back(float(order.size()) + dice.Between(0, spread), face);
    std::ranges::sort(order);
    const std::vector<TileId> way = WayThrough(board, dice);
    for (std::size_t pick = 0; pick < way.size(); ++pick) board.SetKind(way[pick], order[pick].second);
}

// How much more often than he should the player wins; below 0 how much less often. A few games tell most misfits.
float Excess(const TileBoard& board, const Odds& odds, int games, SimplePlayer& player) {
    constexpr int kFirstLook = 20;
    int won = 0, played = 0;
    float excess = 0;
    for (int until : {kFirstLook, games}) {
        for (; played < until; ++played) won += player.Wins(board);
        const float share = float(won) / float(played);
        excess = share - std::clamp(share, odds.least, odds.most);
        if (excess != 0) break;
    }
    return excess;
}

}  // namespace

void Arrange(TileBoard& board, const Odds& odds, int games, engine::Dice& dice) {
    constexpr int kOrders = 100;
    constexpr float kCloser = 0.85f;
    const std::vector<std::uint8_t> faces = FacesInOrder(board, dice);
    const float all = float(faces.size()), anywhere = 10 * all;
    SimplePlayer player(SimplePlayer::Style::Careful, dice);
    TileBoard tried = board;
    float spread = anywhere, nearest = std::numeric_limits<float>::max();
    for (int order = 0; order < kOrders && nearest > 0; ++order) {
        Lay(tried, faces, spread, dice);
        const float excess = Excess(tried, odds, games, player);
        if (std::abs(excess) < nearest) {
            nearest = std::abs(excess);
            board = tried;
        }
        spread = excess < 0 ? std::min(spread, all) * kCloser : std::min(spread / kCloser, anywhere);
    }
}

}  // namespace Taplo
