// The asset check of the tables: the shipped ones pass, and each mistake that a designer can make is found at its place.
#include <algorithm>
#include <filesystem>
#include <set>
#include <sstream>
#include <string>

#include <gtest/gtest.h>

#include "engine/draw/Sprite.h"
#include "game/app/AssetCheck.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;

namespace {

constexpr auto kShipped = "assets/tables/Dador/Cfgs";

// The shipped tables, in atlases that hold every picture that they name.
struct TableCheck : testing::Test {
    TableCheck() {
        static std::set<std::string> words;
        for (auto& entry : std::filesystem::directory_iterator(kShipped)) {
            const std::string text = ReadShipped(entry.path().filename());
            stage.folder.Write(Place(entry.path().filename()), text);
            std::istringstream stream(text);
            for (std::string word; stream >> word;) words.insert({word, word + "_1"});
        }
        const auto load = [](const std::string&, const std::string&) {
            auto atlas = std::make_shared<engine::SpriteAtlas>();
            for (auto& word : words) atlas->sprites[word] = std::make_shared<engine::Sprite>();
            return atlas;
        };
        stage.assets.Register<engine::SpriteAtlas>({".atlas", nullptr, load});
        for (const char* key :
             {"Shop/ShopAtlas", "Slots/SlotsAtlas", "NormalRes/AtlasTexture", "CheckIn/AtlasTexture", "Fragment/AtlasTexture"})
            stage.folder.Write("assets/" + std::string(key) + ".atlas", "");
    }

    static std::string Place(const std::string& file) { return "assets/Dador/Cfgs/" + file; }
    static std::string ReadShipped(const std::string& file) {
        std::ifstream stream(std::string(kShipped) + "/" + file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    static std::vector<std::string> Mistakes() {
        const auto check = std::ranges::find(AssetCheck::All(), "tables", &AssetCheck::subject);
        AssetReport report;
        check->run(report);
        return report.mistakes;
    }

    FrameworkStage stage;
};

}  // namespace

TEST_F(TableCheck, FindsNothingInTheShippedTables) { EXPECT_EQ(Mistakes(), std::vector<std::string>()); }

TEST_F(TableCheck, FindsEachMistakeAtItsPlace) {
    struct Case {
        std::string table, before, after, expected;
    };
    const Case cases[] = {
        {"ShopCfg", "Diamond     16000   shop_hint", "Diamond     much   shop_hint",
         "ShopCfg.table:6: mPrice: 'much' is not a whole"},
        {"ShopCfg", "Diamond     16000   shop_hint", "Diamond     0   shop_hint", "ShopCfg.table:6: mPrice: must be above 0"},
        {"ShopCfg", "shop_hint", "shop_hind", "ShopCfg.table:6: mIcon: there is no picture 'Shop/ShopAtlas/shop_hind'"},
        {"ShopCfg", "mPrice ", "mCosts ", "ShopCfg.table:4: the column mPrice is missing"},
        {"ShopCfg", "\n2 ", "\n1 ", "ShopCfg.table:6: mId: there is a row 1 already"},
        {"ShopCfg", "Shuffle             Shuffle", "Shuffle             Fragment", "mType: the shop cannot deliver this"},
        // 100 gold for 9,000 diamonds, and 10,000 diamonds for 100 gold
        {"ShopCfg", "15000", "9000", "ShopCfg.table:17: mPrice: who buys this and changes it back has 111 % of the price"},
        // 10,000 diamonds bring 2,000 coins, these 70 gold, and these 10,500 diamonds
        {"ShopCfg", "\n13 ", "\n14  1  x  Gold  70  Coin  2000  shop_gold\n15  1  x  Diamond  1050  Gold  7  shop_gold\n13 ",
         "ShopCfg.table:14: mPrice: who buys this and changes it back has 105 % of the price"},
        {"SlotsCfg", "Coin     22", "Point    22", "SlotsCfg.table:6: mType: this cannot be won here"},
        {"SlotsCfg", "Coin     22", "Coin     0 ", "SlotsCfg.table:6: mProbability: a prize that is shown must have a chance"},
        {"SlotsCfg", "500        900", "500        400", "SlotsCfg.table:6: mMaxCount: is below mMinCount"},
        {"SlotsCfg", "15         30", "1          30",
         "SlotsCfg.table:10: mMinCount: is worth 120 diamonds; a minute of play earns 1500"},
        {"TurnplateCfg", "8    1 ", "8    0 ", "TurnplateCfg.table: the wheel has 8 sectors, not 7"},
        {"ScrapingCardCfg", "Coin     30", "Gold     30", "mType: this cannot be won here"},
        {"BoxCfg", "BoxDiamond", "BoxCoin", "mType: this cannot be won here"},
        {"FlyGiftCfg", "\n1 ", "\n2  0  x  Diamond  1  2000  2000  -\n1 ",
         "FlyGiftCfg.table: only the first row flies, but there are 2"},
        {"CheckInCfg", "Day6 ", "Day 6", "CheckInCfg.table:10: mName: a row belongs to one of Day1 to Day7"},
        {"CheckInCfg", "Day6 ", "Day 6", "CheckInCfg.table: Day6 pays nothing"},
        {"CheckInCfg", "Day6 ", "Day7 ", "CheckInCfg.table:12: mName: a day pays two rewards at most"},
        {"DailyTaskCfg", "Game_DaliyTask2", "Game_DailyTask2", "DailyTaskCfg.table:6: des: nothing counts for this"},
        {"DailyTaskCfg", "25\n", "1\n", "DailyTaskCfg.table: all tasks together give 92 points, the last chest needs 100"},
        {"FragmentCfg", "\n3 ", "\n33", "FragmentCfg.table:8: mId: must be the row's position, 3"},
        {"FragmentCfg", "13   0 ", "#", "FragmentCfg.table: there are 14 kinds, not 13"},
        {"PurchaseCfg", "1203", "1202", "PurchaseCfg.table:9: mProductId: another product has this id"},
        {"PurchaseCfg", "Gift ", "Gifts", "PurchaseCfg.table:11: mPurchaseType: must be RemoveAds, Coin or Gift"},
    };
    for (auto& [table, before, after, expected] : cases) {
        std::string text = ReadShipped(table + ".table");
        ASSERT_NE(text.find(before), std::string::npos) << table << " no longer has '" << before << "'";
        for (std::size_t at = 0; (at = text.find(before, at)) != std::string::npos; at += after.size())
            text.replace(at, before.size(), after);
        stage.folder.Write(Place(table + ".table"), text);
        const auto mistakes = Mistakes();
        EXPECT_TRUE(std::ranges::any_of(mistakes, [&](auto& mistake) { return mistake.find(expected) != std::string::npos; }))
            << expected << "\n"
            << testing::PrintToString(mistakes);
        stage.folder.Write(Place(table + ".table"), ReadShipped(table + ".table"));
    }
    std::filesystem::remove(stage.folder.path / Place("BoxCfg.table"));
    EXPECT_EQ(Mistakes(), std::vector<std::string>{"Dador/Cfgs/BoxCfg.table: there is no such table"});
}
