#include "game/tilematch/rules/Deal.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "game/tilematch/rules/Arrange.h"

namespace Taplo {

namespace {

// One triple of kind 0; the other triples share the other kinds by chance, but none gets more than a fifth of the tiles.
std::vector<std::uint8_t> DrawTriples(int tiles, int kinds, engine::Dice& dice) {
    const int triples = tiles / 3, others = kinds - 1;
    const int most = std::max(triples / 5, (triples - 1 + others - 1) / others);
    std::vector<int> drawn(std::size_t(kinds), 0);
    std::vector<std::uint8_t> faces(std::size_t(tiles), 0);
    for (std::size_t first = 3; first + 2 < faces.size(); first += 3) {
        std::size_t kind;
        do kind = std::size_t(dice.Whole(1, others));
        while (drawn[kind] == most);
        ++drawn[kind];
        std::fill_n(faces.begin() + std::ptrdiff_t(first), 3, std::uint8_t(kind));
    }
    return faces;
}

// The first level's guide lets the player pick every other one of the last tiles.
constexpr int kGuided = 6;
void PutUnderGuide(std::vector<std::uint8_t>& kinds) {
    for (std::size_t i : {2, 1, 0}) std::swap(kinds[i], kinds[kinds.size() - kGuided + 2 * i]);
}

}  // namespace

TileBoard Deal(std::shared_ptr<const TileStack> stack, const Deck& deck, engine::Dice& dice) {
    auto faces = DrawTriples(stack->Count(), deck.kinds, dice);
    if (deck.isGuided && stack->Count() >= kGuided) {  // there is nothing hard about the first level
        dice.Shuffle(std::span(faces).subspan(3));
        PutUnderGuide(faces);
        return {std::move(stack), std::move(faces), deck.special};
    }
    constexpr int kGames = 200;
    TileBoard board(std::move(stack), std::move(faces), deck.special);
    Arrange(board, deck.odds, kGames, dice);
    return board;
}

}  // namespace Taplo
