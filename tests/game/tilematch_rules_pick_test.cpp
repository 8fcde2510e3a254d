// Guards what one pick after the other does: places in the tray, triples, combos, their words, a full tray.
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "game/tilematch/rules/TileBoard.h"

namespace Taplo {

namespace {

// A board of single tiles, one for each letter; they are picked in this order. '<' undoes instead.
struct Played {
    explicit Played(const std::string& letters) {
        std::vector<TilePos> places;
        std::vector<std::uint8_t> kinds;
        for (char letter : letters) {
            if (letter == '<') continue;
            places.push_back({float(places.size()), 0, 100});
            kinds.push_back(std::uint8_t(letter - 'A'));
        }
        TileBoard board(std::make_shared<const TileStack>(places), kinds);
        TileId next = 0;
        for (char letter : letters) {
            if (letter == '<') {
                board.Undo();
                continue;
            }
            last = board.Tap(next++);
            if (last.triple.IsEmpty()) continue;
            combos += std::to_string(last.combo);
            score += last.points;
        }
        for (TileId tile : board.Tray()) tray += char('A' + board.Kind(tile));
    }

    std::string tray, combos;
    int score = 0;
    PickResult last;
};

}  // namespace

TEST(PickTest, TrayPlaces) {
    struct Case {
        const char *picks, *tray;
        int slot;
    };
    for (const Case& each : {Case{"A", "A", 0},
                             {"AB", "AB", 1},
                             {"ABA", "AAB", 1},
                             {"ABCB", "ABBC", 2},
                             {"ABCA", "AABC", 1},
                             {"ABACBC", "AABBCC", 5},
                             {"ABABCB", "AAC", 4}}) {
        const Played played(each.picks);
        EXPECT_EQ(played.tray, each.tray) << each.picks;
        EXPECT_EQ(played.last.slot, each.slot) << each.picks;
    }
}

TEST(PickTest, CombosAndScore) {
    struct Case {
        const char *picks, *combos;
        int score;
    };
    for (const Case& each : {
             Case{"AAA", "1", 50},
             {"AAABBB", "12", 200},
             {"AAABBBCCCDDDEEE", "12345", 50 + 150 + 300 + 500 + 750},
             {"AAABBCB", "11", 100},     // the third pick without a triple ends the combo
             {"BAAABB", "12", 200},      // only picks since the last triple count
             {"AAABBC<B", "12", 200},    // and not the undone ones
             {"AAABCD<<BB", "12", 200},  // a combo that they ended comes back
         }) {
        const Played played(each.picks);
        EXPECT_EQ(played.combos, each.combos) << each.picks;
        EXPECT_EQ(played.score, each.score) << each.picks;
    }
}

TEST(PickTest, PraiseComesSeldomAndGrows) {
    std::string praise;
    for (int combo = 0; combo < 40; ++combo)
        if (const ComboWord word = ComboWord::Of(combo); !word.animation.empty())
            praise += fmt::format("{} {} ", combo, word.animation);
    EXPECT_EQ(praise, "2 Good 4 Great 7 Amazing 11 Excellent 16 Unbalievable ");
}

TEST(PickTest, SeventhTile) {
    EXPECT_EQ(Played("AABBCCD").last.state, BoardState::Lost);
    EXPECT_FALSE(Played("AABBCDDD").last) << "there is no eighth place";
    EXPECT_EQ(Played("AABBCCA").last.state, BoardState::Playing) << "a triple leaves the tray at once";
    EXPECT_EQ(Played("AABBCCD<A").last.state, BoardState::Playing) << "undo takes the loss back";
    EXPECT_EQ(Played("AAABBB").last.state, BoardState::Won);
}

}  // namespace Taplo
