// The asset check of the tables finds what a designer can get wrong, at its place.
#include <algorithm>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "engine/draw/Sprite.h"
#include "game/framework/core/AssetCheck.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;

namespace {

// A coin is worth 4 diamonds, a piece of gold 100.
constexpr auto kShop = R"(mId  mCatalog  mName  mType    mCount  mPriceType  mPrice  mIcon
1    0         -      Undo     1       Diamond     16000   hint
2    0         -      Hint     1       Coin        4000    hint
3    0         -      Shuffle  1       Gold        160     hint
4    0         -      Diamond  100     Gold        1       hint
)";

const std::string kPrizes = "mId  mCatalog  mName  mType  mProbability  mMinCount  mMaxCount  mIcon\n";
const std::string kTasks = "ID  des  value  active\n";
const std::string kFragments = "mId  mCatalog  mName  mType  mCount  mPrice  mIcon\n";
const std::string kProducts =
    "mId  mPurchaseType  mPrice  mUsdProductId  mReward  mPurchaseId  mGoogleProductType  mBrPrice  mProductId  mRuPrice  "
    "mRudProductId  mMxPrice  mMxdProductId  mIdPrice  mIdnProductId  InPrice  InProductId\n";

struct TableCheck : testing::Test {
    TableCheck() {
        const auto load = [](const std::string&, const std::string&) {
            auto atlas = std::make_shared<engine::SpriteAtlas>();
            atlas->sprites["hint"] = std::make_shared<engine::Sprite>();
            return atlas;
        };
        stage.assets.Register<engine::SpriteAtlas>({".atlas", nullptr, load});
        for (const char* key : {"Shop/ShopAtlas", "Slots/SlotsAtlas"})
            stage.folder.Write(fmt::format("assets/{}.atlas", key), "");
        Write("ShopCfg", kShop);
    }
    void Write(const std::string& table, const std::string& text) {
        stage.folder.Write("assets/Dador/Cfgs/" + table + ".table", text);
    }
    // What is wrong with the table, each mistake without the folder's name.
    static std::vector<std::string> MistakesIn(const std::string& table) {
        AssetReport report;
        std::ranges::find(AssetCheck::All(), "tables", &AssetCheck::subject)->run(report);
        std::vector<std::string> found;
        const std::string folder = "Dador/Cfgs/";
        for (auto& mistake : report.mistakes)
            if (mistake.starts_with(folder + table)) found.push_back(mistake.substr(folder.size()));
        return found;
    }

    FrameworkStage stage;
};

}  // namespace

TEST_F(TableCheck, FindsMistakesAtTheirPlace) {
    const std::string shop = kShop;
    struct Case {
        std::string table, text, expected;
    };
    const Case cases[] = {
        {"ShopCfg", shop + "5  0  -  Hint  1  Coin  much  hint", "ShopCfg.table:6: mPrice: 'much' is not a whole number"},
        {"ShopCfg", shop + "5  0  -  Hint  1  Coin  0  hint", "ShopCfg.table:6: mPrice: must be above 0"},
        {"ShopCfg", shop + "5  0  -  Hint  0  Coin  9  hint", "ShopCfg.table:6: mCount: must be above 0"},
        {"ShopCfg", shop + "5  0  -  Hint  1  Hint  9  hint", "ShopCfg.table:6: mPriceType: a price is in Coin, Diamond or Gold"},
        {"ShopCfg", shop + "5  0  -  Dice  1  Coin  9  hint", "ShopCfg.table:6: mType: the shop cannot deliver this"},
        {"ShopCfg", shop + "5  0  -  Hint  1  Coin  9  hind",
         "ShopCfg.table:6: mIcon: there is no picture 'Shop/ShopAtlas/hind'"},
        {"ShopCfg", shop + "4  0  -  Hint  1  Coin  9  hint", "ShopCfg.table:6: mId: there is a row 4 already"},
        {"ShopCfg", "mId\n1", "ShopCfg.table:1: the column mCatalog is missing"},
        {"ShopCfg", shop.substr(0, shop.find("\n3") + 1), "ShopCfg.table: each of Undo, Hint and Shuffle needs a row"},
        // Gold for 90 diamonds, sold for 100.
        {"ShopCfg", shop + "5  0  -  Gold  1  Diamond  90  hint",
         "ShopCfg.table:6: mPrice: who buys this and changes it back has 111 % of the price"},
        // 1000 diamonds bring 100 coins, these 11 gold, and these 1100 diamonds.
        {"ShopCfg", shop + "5  0  -  Coin  100  Diamond  1000  hint\n6  0  -  Gold  11  Coin  100  hint",
         "ShopCfg.table:6: mPrice: who buys this and changes it back has 110 % of the price"},
        {"SlotsCfg", kPrizes + "1  1  -  Point  1  2000  2000  -", "SlotsCfg.table:2: mType: this cannot be won here"},
        {"SlotsCfg", kPrizes + "1  1  -  Coin  0  500  500  -",
         "SlotsCfg.table:2: mProbability: a prize that is shown must have"},
        {"SlotsCfg", kPrizes + "1  1  -  Coin  1  500  400  -", "SlotsCfg.table:2: mMaxCount: is below mMinCount"},
        {"SlotsCfg", kPrizes + "1  1  -  Gold  1  14  20  -", "SlotsCfg.table:2: mMinCount: is worth 1400 diamonds; a minute"},
        {"SlotsCfg", kPrizes + "1  0  -  Gold  1  20  20  -", "SlotsCfg.table: no prize is in catalogue 1"},
        {"TurnplateCfg", kPrizes + "1  1  -  Gold  1  20  20  -", "TurnplateCfg.table: the wheel has 8 sectors, not 1"},
        {"ScrapingCardCfg", kPrizes + "1  0  -  Gold  1  20  20  -", "ScrapingCardCfg.table:2: mType: this cannot be won here"},
        {"BoxCfg", kPrizes + "1  0  -  Coin  1  900  900  -", "BoxCfg.table:2: mType: this cannot be won here"},
        {"FlyGiftCfg", kPrizes + "1  0  -  Diamond  1  1500  1500  -\n2  0  -  Diamond  1  1500  1500  -",
         "FlyGiftCfg.table: only the first row flies, but there are 2"},
        {"CheckInCfg", kPrizes + "1  0  Day 1  Coin  1  1  500  -",
         "CheckInCfg.table:2: mName: a row belongs to one of Day1 to Day7"},
        {"CheckInCfg", kPrizes + "1  1  Day1  Coin  1  1  500  -", "CheckInCfg.table: Day1 pays nothing"},
        {"CheckInCfg", kPrizes + "1  0  Day1  Coin  1  1  500  -\n2  0  Day1  Coin  1  1  500  -\n3  0  Day1  Coin  1  1  500  -",
         "CheckInCfg.table:4: mName: a day pays two rewards at most"},
        {"DailyTaskCfg", kTasks + "a  Game_DailyTask1  1  100", "DailyTaskCfg.table:2: des: nothing counts for this"},
        {"DailyTaskCfg", kTasks + "a  Game_DaliyTask1  1  99", "DailyTaskCfg.table: all tasks together give 99 points"},
        {"FragmentCfg", kFragments + "1  0  Kite  Fragment  1  0  kite",
         "FragmentCfg.table:2: mId: must be the row's position, 0"},
        {"FragmentCfg", kFragments + "0  0  Kite  Fragment  1  0  kite", "FragmentCfg.table: there are 14 kinds, not 1"},
        {"PurchaseCfg", kProducts + "1  Gifts  1  1  0  a  NonConsumable  1  2  1  3  1  4  1  5  1  6",
         "PurchaseCfg.table:2: mPurchaseType: must be RemoveAds, Coin or Gift"},
        {"PurchaseCfg",
         kProducts + "1  Coin  1  1  9  a  Consumable  1  2  1  3  1  4  1  5  1  6\n2  Coin  1  7  9  b  Consumable  1  3  1  8 "
                     " 1  9  1  10  1  11",
         "PurchaseCfg.table:3: mProductId: another product has this id"},
    };
    for (auto& [table, text, expected] : cases) {
        Write(table, text);
        const auto mistakes = MistakesIn(table);
        EXPECT_TRUE(std::ranges::any_of(mistakes, [&](auto& mistake) { return mistake.starts_with(expected); }))
            << expected << "\n"
            << testing::PrintToString(mistakes);
        Write("ShopCfg", kShop);
    }
}

TEST_F(TableCheck, LeavesSoundTablesAlone) {
    EXPECT_EQ(MistakesIn("ShopCfg"), std::vector<std::string>());
    Write("SlotsCfg", kPrizes + "1  1  -  Empty  1  0  0  -\n2  1  -  Coin  1  375  375  hint\n3  0  parked  Point  0  0  0  -");
    EXPECT_EQ(MistakesIn("SlotsCfg"), std::vector<std::string>());
    EXPECT_EQ(MistakesIn("BoxCfg"), std::vector<std::string>{"BoxCfg.table: there is no such table"});
}
