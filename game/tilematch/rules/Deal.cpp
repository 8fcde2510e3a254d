#include "game/tilematch/rules/Deal.h"

#include <algorithm>
#include <utility>

#include "game/tilematch/rules/SimplePlayer.h"

namespace Taplo {

namespace {

// One triple of kind 0; the other triples share the other kinds by chance.
std::vector<std::uint8_t> DrawTriples(int tiles, int kinds, engine::Random& random) {
    std::vector<std::uint8_t> drawn(std::size_t(tiles), 0);
    for (std::size_t first = 3; first + 2 < drawn.size(); first += 3)
        std::fill_n(drawn.begin() + std::ptrdiff_t(first), 3, std::uint8_t(random.Whole(1, kinds - 1)));
    return drawn;
}

// The first level's guide lets the player pick every other one of the last tiles.
constexpr int kGuided = 6;
void PutUnderGuide(std::vector<std::uint8_t>& kinds) {
    for (std::size_t i : {2, 1, 0}) std::swap(kinds[i], kinds[kinds.size() - kGuided + 2 * i]);
}

// Takes tiles off three by three and gives each three one kind: the same way wins.
std::vector<std::uint8_t> LayBackwards(const std::shared_ptr<const TileStack>& stack, const std::vector<std::uint8_t>& triples,
                                       engine::Random& random) {
    std::vector<std::uint8_t> kinds(triples.size());
    TileBoard bare(stack, kinds);
    SimplePlayer player(SimplePlayer::Style::Careless, random);
    for (auto kind = triples.rbegin(); kind != triples.rend(); ++kind) {
        const TileId tile = player.Choose(bare);
        bare.Tap(tile);
        kinds[std::size_t(tile)] = *kind;
    }
    return kinds;
}

}  // namespace

TileBoard Deal(std::shared_ptr<const TileStack> stack, const Deck& deck, engine::Random& random) {
    const auto triples = DrawTriples(stack->Count(), deck.kinds, random);
    const bool isGuided = deck.isGuided && stack->Count() >= kGuided;
    constexpr int kDeals = 50;
    for (int deal = 0; deal < kDeals; ++deal) {
        auto kinds = triples;
        random.Shuffle(std::span(kinds).subspan(isGuided ? 3 : 0));
        if (isGuided) PutUnderGuide(kinds);
        TileBoard board(stack, std::move(kinds), deck.special);
        if (SimplePlayer::CanWin(board, random)) return board;
    }
    return {stack, LayBackwards(stack, triples, random), deck.special};
}

}  // namespace Taplo
