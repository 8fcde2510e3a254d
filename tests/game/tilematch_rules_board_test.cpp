// Guards the rules of the board against whatever players do: no tile is lost or doubled, the tray never holds more than
// seven, undo restores exactly, shuffles keep what there is, hints lead to a triple, and every board ends.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "game/tilematch/rules/SimplePlayer.h"
#include "tests/engine/Soak.h"

namespace Taplo {

namespace {

constexpr int kKinds = 8;

int Boards() { return Soak::Rounds(1'000, 10'000); }

// Up to four layers of any outline, each shifted by half a tile, with whole triples of kinds.
struct RandomBoard {
    explicit RandomBoard(engine::Random& random) {
        const auto layers = random.Whole(1, 4);
        for (int layer = 0; layer < layers; ++layer)
            for (int cell = 0; cell < 16; ++cell)
                if (random.Whole(0, 3) > 0)
                    places.push_back({float(cell % 4) + 0.5f * float(layer % 2), float(cell / 4) + 0.5f * float(layer % 2),
                                      float(100 * (layer + 1) + cell)});
        places.resize(places.size() / 3 * 3);
        std::vector<std::uint8_t> kinds;
        while (kinds.size() < places.size()) kinds.insert(kinds.end(), 3, std::uint8_t(random.Whole(0, kKinds - 1)));
        random.Shuffle(std::span(kinds));
        board.emplace(std::make_shared<const TileStack>(places), kinds, TileCategory::Wheel);
    }

    std::vector<TilePos> places;
    std::optional<TileBoard> board;
};

// Everything that a player can see.
struct Look {
    explicit Look(const TileBoard& board) : tray(board.Tray()), combo(board.CurrentCombo()), tilesLeft(board.TilesLeft()) {
        for (TileId tile = 0; tile < board.TileCount(); ++tile)
            tiles.push_back({board.Kind(tile), board.IsOnBoard(tile), board.IsFree(tile)});
    }
    bool operator==(const Look&) const = default;

    std::vector<std::array<int, 3>> tiles;
    TileRow tray;
    Combo combo;
    int tilesLeft;
};

std::array<int, kKinds> KindsOnBoard(const TileBoard& board) {
    std::array<int, kKinds> counts{};
    for (TileId tile = 0; tile < board.TileCount(); ++tile) counts[std::size_t(board.Kind(tile))] += board.IsOnBoard(tile);
    return counts;
}

void ExpectSound(const RandomBoard& random) {
    const TileBoard& board = *random.board;
    int onBoard = 0;
    for (TileId tile = 0; tile < board.TileCount(); ++tile) {
        onBoard += board.IsOnBoard(tile);
        ASSERT_FALSE(board.IsOnBoard(tile) && board.Tray().PlaceOf(tile) >= 0) << "the tile is twice there";
        bool isCovered = false;
        for (TileId other = 0; other < board.TileCount(); ++other) {
            const TilePos &mine = random.places[std::size_t(tile)], &its = random.places[std::size_t(other)];
            isCovered |=
                board.IsOnBoard(other) && its.z > mine.z && std::abs(its.x - mine.x) < 0.9f && std::abs(its.y - mine.y) < 0.9f;
        }
        ASSERT_EQ(board.IsFree(tile), board.IsOnBoard(tile) && !isCovered);
    }
    ASSERT_EQ(board.TilesLeft(), onBoard + board.Tray().Count());

    ASSERT_LE(board.Tray().Count(), 7);
    std::array<int, kKinds> runs{}, counts{};
    int before = -1;
    for (TileId tile : board.Tray()) {
        const int kind = board.Kind(tile);
        runs[std::size_t(kind)] += kind != before;
        ++counts[std::size_t(kind)];
        before = kind;
    }
    ASSERT_LE(*std::max_element(runs.begin(), runs.end()), 1) << "likes stand together";
    ASSERT_LE(*std::max_element(counts.begin(), counts.end()), 2) << "three alike have vanished";
}

void ExpectHintWorks(const TileBoard& board) {
    const TileRow hint = board.FindHint();
    std::array<int, kKinds> held{};
    for (TileId tile : board.Tray()) ++held[std::size_t(board.Kind(tile))];
    const auto onBoard = KindsOnBoard(board);
    for (std::size_t kind = 0; kind < kKinds; ++kind)
        ASSERT_FALSE(onBoard[kind] > 0 && 3 - held[kind] < (hint.IsEmpty() ? board.FreeSlots() + 1 : hint.Count()))
            << "a triple of kind " << kind << " lacks fewer";
    if (hint.IsEmpty()) return;
    TileBoard after = board;
    PickResult last;
    for (TileId tile : hint) last = after.Take(tile);
    ASSERT_EQ(last.triple.Count(), 3);
}

}  // namespace

TEST(TileBoardTest, SurvivesWhateverPlayersDo) {
    engine::Random random(1);
    int won = 0, lost = 0;
    for (int round = 0; round < Boards(); ++round) {
        SCOPED_TRACE(round);
        RandomBoard start(random);
        TileBoard& board = *start.board;
        int boosters = 50;
        while (board.State() == BoardState::Playing) {
            const TileId tile = TileId(random.Whole(0, board.TileCount() - 1));
            const auto deed = random.Whole(0, 19);
            if (deed == 0 && --boosters > 0) {
                board.Undo();
            } else if (deed == 1 && --boosters > 0) {
                board.Shuffle(random);
            } else if (deed == 2 && --boosters > 0) {
                ExpectHintWorks(board);
                for (TileId hinted : board.FindHint()) board.Take(hinted);
            } else {
                const bool isFree = board.IsFree(tile);
                const PickResult pick = board.Tap(tile);
                ASSERT_EQ(bool(pick), isFree);
                ASSERT_EQ(pick.state, pick ? board.State() : BoardState::Playing);
                if (pick && pick.triple.IsEmpty()) ASSERT_EQ(board.Tray()[pick.slot], tile);
            }
            if (round % 10 == 0) ExpectSound(start);
            if (HasFatalFailure()) return;
        }
        won += board.State() == BoardState::Won;
        lost += board.State() == BoardState::Lost;
        ASSERT_EQ(board.TilesLeft() == 0, board.State() == BoardState::Won);
        ASSERT_EQ(board.Tray().Count() == 7, board.State() == BoardState::Lost);
        ExpectSound(start);
    }
    EXPECT_GT(won, 0);
    EXPECT_GT(lost, 0);
}

TEST(TileBoardTest, UndoRestoresExactly) {
    engine::Random random(2);
    for (int round = 0; round < Boards(); ++round) {
        RandomBoard start(random);
        TileBoard& board = *start.board;
        std::vector<Look> before;  // as far back as nothing has vanished
        while (board.State() == BoardState::Playing) {
            const TileId tile = TileId(random.Whole(0, board.TileCount() - 1));
            Look look(board);
            const PickResult pick = board.Take(tile);
            if (!pick) continue;
            before.push_back(std::move(look));
            if (!pick.triple.IsEmpty()) before.clear();
        }
        while (!before.empty()) {
            ASSERT_NE(board.Undo(), kNoTile);
            ASSERT_EQ(Look(board), before.back());
            before.pop_back();
        }
        while (board.CanUndo()) board.Undo();  // older picks that are still in the tray
        ASSERT_TRUE(board.Tray().IsEmpty());
        ASSERT_EQ(board.Undo(), kNoTile);
        ExpectSound(start);
    }
}

TEST(TileBoardTest, ShuffleKeepsKindsAndTray) {
    engine::Random random(3);
    int changed = 0;
    for (int round = 0; round < Boards() / 10; ++round) {
        RandomBoard start(random);
        TileBoard& board = *start.board;
        for (int pick = 0; pick < 5; ++pick) board.Take(TileId(random.Whole(0, board.TileCount() - 1)));
        const Look before(board);
        const auto kinds = KindsOnBoard(board);
        if (!board.Shuffle(random)) ASSERT_EQ(Look(board), before);
        ASSERT_EQ(KindsOnBoard(board), kinds);
        const Look after(board);
        ASSERT_EQ(after.tray, before.tray);
        for (TileId tile : board.Tray()) ASSERT_EQ(after.tiles[std::size_t(tile)], before.tiles[std::size_t(tile)]);
        for (TileId tile = 0; tile < board.TileCount(); ++tile)
            ASSERT_EQ(board.TileType(tile), board.Kind(tile) == 0 ? TileCategory::Wheel : TileCategory::Normal);
        changed += after != before;
    }
    EXPECT_GT(changed, Boards() / 20);
}

// A tower of tiles, the lowest first, and the tray: whether a shuffle works, and that the player wins after it.
TEST(TileBoardTest, ShuffleHelpsOrSaysThatItCannot) {
    struct Case {
        const char *tower, *tray;
        bool helps;
    };
    engine::Random random(4);
    for (const Case& each : {Case{"AAABBBCCCDDD", "", true},
                             {"ABCABCABC", "", true},
                             {"AAA", "", false},                 // all alike
                             {"AABBCCDDEEFF", "ABCDEF", false},  // one place is left and each triple needs two
                             {"AABBCCDDE", "ABCDEE", true},
                             {"AABBCCDDEE", "ABCDE", true}}) {
        SCOPED_TRACE(each.tower);
        std::vector<TilePos> places;
        std::vector<std::uint8_t> kinds;
        const std::string tower = each.tower, tray = each.tray;
        for (char letter : tower + tray) {
            const bool isInTower = places.size() < tower.size();
            places.push_back({isInTower ? 0 : float(places.size()), 0, float(places.size())});
            kinds.push_back(std::uint8_t(letter - 'A'));
        }
        TileBoard board(std::make_shared<const TileStack>(places), kinds);
        for (std::size_t tile = tower.size(); tile < places.size(); ++tile) board.Tap(TileId(tile));
        EXPECT_EQ(board.Shuffle(random), each.helps);
        if (each.helps) EXPECT_TRUE(SimplePlayer(SimplePlayer::Style::Careful, random).Wins(board));
    }
}

TEST(TileBoardTest, NothingIsShuffledWhereNothingIsCovered) {
    engine::Random random(5);
    std::vector<TilePos> places;
    for (int tile = 0; tile < 6; ++tile) places.push_back({float(tile), 0, 100});
    TileBoard board(std::make_shared<const TileStack>(places), {0, 1, 0, 1, 0, 1});
    EXPECT_FALSE(board.Shuffle(random));
}

}  // namespace Taplo
