// What a designer can get wrong in a table although each value can be read: prizes that nobody can win or would want,
// pictures that are missing, prices with a slip in them, goods that make rich who buys them in a circle.
#include <algorithm>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <tuple>

#include "engine/draw/Sprite.h"
#include "game/config/Economy.h"
#include "game/config/FixedPrizes.h"
#include "game/config/Tables.h"
#include "game/framework/core/AssetCheck.h"

namespace Taplo {

namespace {

using enum RewardType;

constexpr std::pair<const char*, float PurchaseCfgEntry::*> kPrices[] = {
    {"mPrice", &PurchaseCfgEntry::mPrice},     {"mBrPrice", &PurchaseCfgEntry::mBrPrice},
    {"mRuPrice", &PurchaseCfgEntry::mRuPrice}, {"mMxPrice", &PurchaseCfgEntry::mMxPrice},
    {"mIdPrice", &PurchaseCfgEntry::mIdPrice}, {"InPrice", &PurchaseCfgEntry::InPrice}};

struct PrizeRules {
    int catalog;                    // rows of others are not in play
    std::vector<RewardType> types;  // what the feature pays
};

class TableCheck {
public:
    explicit TableCheck(AssetReport& report) : _report(report) {}

    void Run() {
        if (const auto shop = Read<ShopCfg>()) Check(*shop);
        if (const auto slots = Read<SlotsCfg>()) {
            CheckPrizes(*slots, {1, {Coin, Diamond, Gold}});
            for (auto& row : slots->EntryList())
                if (row.mCatalog == 1) ExpectPicture(row, "Slots/SlotsAtlas", row.mIcon);
        }
        if (const auto wheel = Read<TurnplateCfg>()) {
            const int prizes = CheckPrizes(*wheel, {1, {Coin, Diamond, Gold}});
            if (prizes != 8) Complain(*wheel, fmt::format("the wheel has 8 sectors, not {}", prizes));
            ExpectPictures(*wheel, 1);
        }
        if (const auto cards = Read<ScrapingCardCfg>()) {
            CheckPrizes(*cards, {0, {Coin, Diamond}});
            ExpectPictures(*cards, 0);
        }
        if (const auto capsules = Read<NiudanCfg>()) {
            CheckPrizes(*capsules, {0, {Coin, Diamond, Gold}});
            ExpectPictures(*capsules, 0);
        }
        if (const auto boxes = Read<BoxCfg>()) CheckPrizes(*boxes, {0, {Diamond, BoxDiamond}});
        if (const auto gifts = Read<FlyGiftCfg>()) {
            const int prizes = CheckPrizes(*gifts, {0, {Diamond}});
            if (prizes != 1) Complain(*gifts, fmt::format("only the first row flies, but there are {}", prizes));
        }
        if (const auto days = Read<CheckInCfg>()) Check(*days);
        if (const auto tasks = Read<DailyTaskCfg>()) Check(*tasks);
        if (const auto fragments = Read<FragmentCfg>()) Check(*fragments);
        if (const auto products = Read<PurchaseCfg>()) Check(*products);
        Read<CheckPointCfg>();
    }

private:
    template <class Table>
    std::shared_ptr<Table> Read() {
        try {
            const auto& settings = SettingsBase::GetSettingsOrDefaults<CfgSettings>();
            auto table = LoadTable<Table>(fmt::format("{}/{}", settings.cfgAssetsLoadPath, engine::ShortTypeName<Table>()));
            _report.Count(table->RowCount());
            std::set<std::string> keys;
            for (auto& row : table->EntryList())
                if (!keys.insert(row.RowKey()).second)
                    _report.Mistake(fmt::format("{}: there is a row {} already", row.PlaceOf(), row.RowKey()));
            return table;
        } catch (const std::exception& mistake) {
            _report.Mistake(mistake.what());
            return nullptr;
        }
    }
    void Complain(const CfgBase& table, const std::string& what) {
        _report.Mistake(fmt::format("{}.table: {}", table.key, what));
    }
    void Expect(bool isFine, const EERowData& row, std::string_view column, std::string_view otherwise) {
        if (!isFine) _report.Mistake(fmt::format("{}: {}", row.PlaceOf(column), otherwise));
    }
    void ExpectPicture(const EERowData& row, const std::string& atlas, const std::string& name) {
        auto& loaded = _atlases[atlas];
        if (!loaded) loaded = engine::The<engine::Assets>().LoadNow<engine::SpriteAtlas>(atlas);
        Expect(loaded && loaded->Find(name), row, "mIcon", fmt::format("there is no picture '{}/{}'", atlas, name));
    }

    template <class Table>
    void ExpectPictures(const Table& prizes, int catalog) {
        for (auto& row : prizes.EntryList())
            if (row.mCatalog == catalog && row.mType != Gold) ExpectPicture(row, "NormalRes/AtlasTexture", row.mIcon);
    }

    // "Every prize shown can be won", and is worth the while. Returns how many there are.
    template <class Table>
    int CheckPrizes(const Table& table, const PrizeRules& rules) {
        int prizes = 0;
        for (auto& row : table.EntryList()) {
            if (row.mCatalog != rules.catalog) continue;
            ++prizes;
            Expect(std::ranges::count(rules.types, row.mType), row, "mType", "this cannot be won here");
            Expect(row.mProbability > 0, row, "mProbability", "a prize that is shown must have a chance: a weight above 0");
            Expect(row.mMaxCount >= row.mMinCount, row, "mMaxCount", "is below mMinCount");
            ExpectWorth(row, "mMinCount", row.mType, row.mMinCount);
        }
        if (prizes == 0) Complain(table, fmt::format("no prize is in catalogue {}", rules.catalog));
        return prizes;
    }
    void ExpectWorth(const EERowData& row, std::string_view column, RewardType type, int amount,
                     std::pair<int, const char*> earned = {Economy::kMinuteOfPlay, "a minute"}) {
        if (type == BoxDiamond) type = Diamond;
        if (!_economy || !Economy::IsCurrency(type)) return;
        const double worth = WorthOf(type, amount);
        Expect(worth >= earned.first, row, column,
               fmt::format("is worth {:.0f} diamonds; {} of play earns {}", worth, earned.second, earned.first));
    }
    double WorthOf(RewardType type, int amount) const { return _economy ? amount * _economy->WorthOf(type) : 0; }
    // Other rows say what is usual. Both are in diamonds, and 0 when nobody knows.
    void ExpectInLine(double gets, double pays, const EERowData& row, std::string_view column) {
        constexpr double kMost = 5;
        if (gets <= 0 || pays <= 0) return;
        Expect(gets < kMost * pays && pays < kMost * gets, row, column,
               fmt::format("this gives {:.2g} times as much for its price as other rows", gets / pays));
    }

    void Check(const ShopCfg& shop) {
        constexpr double kRounding = 1e-9;  // fair exchanges bring back the whole price
        _economy.emplace(shop);
        std::set<RewardType> boosters;
        std::set<std::tuple<RewardType, int, RewardType>> offers;  // a thing, how much of it, and the currency
        int cheapest = std::numeric_limits<int>::max();            // for diamonds
        for (auto& row : shop.EntryList()) {
            if (Economy::IsBooster(row.mType)) boosters.insert(row.mType);
            if (row.mPriceType == Diamond) cheapest = std::min(cheapest, row.mPrice);
            Expect(Economy::IsBooster(row.mType) || Economy::IsCurrency(row.mType), row, "mType", "the shop cannot deliver this");
            Expect(row.mCount >= 1, row, "mCount", "must be above 0");
            Expect(Economy::IsCurrency(row.mPriceType), row, "mPriceType", "a price is in Coin, Diamond or Gold");
            Expect(row.mPriceType != row.mType, row, "mPriceType", "nobody pays for a thing with the same thing");
            Expect(offers.insert({row.mType, row.mCount, row.mPriceType}).second, row, "mPriceType",
                   "it has a price in this already");
            Expect(row.mPrice >= 1, row, "mPrice", "must be above 0");
            const double rest = _economy->ReturnOf(row);
            Expect(rest <= 1 + kRounding, row, "mPrice",
                   fmt::format("who buys this and changes it back has {:.0f} % of the price", rest * 100));
            ExpectInLine(WorthOf(row.mType, row.mCount), WorthOf(row.mPriceType, row.mPrice), row, "mPrice");
            ExpectPicture(row, "Shop/ShopAtlas", row.mIcon);
        }
        if (boosters.size() < 3) Complain(shop, "each of Undo, Hint and Shuffle needs a row: nothing else sells them");
        if (cheapest > FixedPrizes::kWelcome.least)
            Complain(shop, fmt::format("a new player's gift of {} diamonds buys nothing", FixedPrizes::kWelcome.least));
    }

    void Check(const CheckInCfg& table) {
        constexpr int kWithAdvert = 10, kMostInAWeek = 100'000;
        double week = 0;
        std::map<std::string, int> rewards;
        for (int day = 1; day <= 7; ++day) rewards["Day" + std::to_string(day)] = 0;
        for (auto& row : table.EntryList()) {
            if (row.mCatalog != 0) continue;
            const auto day = rewards.find(row.mName);
            Expect(day != rewards.end(), row, "mName", "a row belongs to one of Day1 to Day7");
            if (day != rewards.end()) Expect(++day->second <= 2, row, "mName", "a day pays two rewards at most");
            Expect(Economy::IsCurrency(row.mType), row, "mType", "a day pays Coin, Diamond or Gold");
            Expect(row.mMaxCount >= 1, row, "mMaxCount", "must be above 0");
            week += kWithAdvert * WorthOf(row.mType, row.mMaxCount);
            ExpectPicture(row, "CheckIn/AtlasTexture", row.mIcon);
        }
        for (auto& [day, count] : rewards)
            if (count == 0) Complain(table, day + " pays nothing");
        if (week > kMostInAWeek)
            Complain(table, fmt::format("with its adverts the week is worth {:.0f} diamonds, above {}", week, kMostInAWeek));
    }

    void Check(const DailyTaskCfg& table) {
        constexpr int kLastChest = 100;
        int points = 0;
        for (auto& row : table.EntryList()) {
            Expect(row.des == "Game_DaliyTask1" || row.des == "Game_DaliyTask2", row, "des",
                   "nothing counts for this; Game_DaliyTask1 counts triples, Game_DaliyTask2 levels");
            Expect(row.value >= 1, row, "value", "must be above 0");
            Expect(row.active >= 1, row, "active", "must be above 0");
            points += row.active;
        }
        if (points < kLastChest)
            Complain(table, fmt::format("all tasks together give {} points, the last chest needs {}", points, kLastChest));
    }

    void Check(const FragmentCfg& table) {
        constexpr int kKinds = 14;
        int position = 0;
        for (auto& row : table.EntryList()) {
            Expect(row.mId == position, row, "mId", fmt::format("must be the row's position, {}", position));
            Expect(!row.mName.empty(), row, "mName", "players see this name");
            for (auto& picture : {row.mIcon, row.mIcon + "_1"}) ExpectPicture(row, "Fragment/AtlasTexture", picture);
            ++position;
        }
        if (position != kKinds) Complain(table, fmt::format("there are {} kinds, not {}", kKinds, position));
    }

    void Check(const PurchaseCfg& table) {
        std::map<int, int> rowOfServerId;
        std::set<std::string> storeIds;
        for (auto& row : table.EntryList()) {
            const bool isPaidOut = row.mPurchaseType == "Coin" || row.mPurchaseType == "Gift";
            Expect(isPaidOut || row.mPurchaseType == "RemoveAds", row, "mPurchaseType", "must be RemoveAds, Coin or Gift");
            Expect(!isPaidOut || row.mReward >= 1, row, "mReward", "must be above 0");
            Expect(row.mGoogleProductType == (isPaidOut ? "Consumable" : "NonConsumable"), row, "mGoogleProductType",
                   "Coin and Gift are Consumable, RemoveAds is NonConsumable");
            Expect(!row.mPurchaseId.empty() && storeIds.insert(row.mPurchaseId).second, row, "mPurchaseId",
                   "each product needs an id of its own");
            for (auto& [column, price] : kPrices) Expect(row.*price > 0, row, column, "must be above 0");
            const std::pair<const char*, int> ids[] = {{"mUsdProductId", row.mUsdProductId}, {"mProductId", row.mProductId},
                                                       {"mRudProductId", row.mRudProductId}, {"mMxdProductId", row.mMxdProductId},
                                                       {"mIdnProductId", row.mIdnProductId}, {"InProductId", row.InProductId}};
            for (auto& [column, id] : ids) {
                Expect(id > 0, row, column, "must be above 0: servers say 0 when they do not tell the product");
                Expect(rowOfServerId.try_emplace(id, row.mId).first->second == row.mId, row, column,
                       "another product has this id: a paid order could not be told apart");
            }
            if (isPaidOut) ExpectWorth(row, "mReward", TypeOf(row), row.mReward, {Economy::kHourOfPlay, "an hour"});
        }
        CheckValues(table);
    }

    static RewardType TypeOf(const PurchaseCfgEntry& row) { return row.mPurchaseType == "Coin" ? Coin : Diamond; }
    // Every region's prices are compared by what its money usually buys.
    void CheckValues(const PurchaseCfg& table) {
        std::vector<double> buys;  // diamonds for 1 of each region's currency
        for (auto& [column, price] : kPrices) {
            std::vector<double> values;
            for (auto& row : table.EntryList())
                if (row.mReward > 0 && row.*price > 0) values.push_back(WorthOf(TypeOf(row), row.mReward) / row.*price);
            buys.push_back(Economy::Median(values));
        }
        for (auto& row : table.EntryList()) {
            std::vector<double> costs;
            for (std::size_t i = 0; i < buys.size(); ++i) costs.push_back(row.*kPrices[i].second * buys[i]);
            const double usual = Economy::Median(costs);
            ExpectInLine(WorthOf(TypeOf(row), row.mReward), usual, row, "mReward");
            for (std::size_t i = 0; i < buys.size(); ++i) ExpectInLine(usual, costs[i], row, kPrices[i].first);
        }
    }

    AssetReport& _report;
    std::optional<Economy> _economy;  // none when the shop cannot be read
    std::map<std::string, engine::AssetPtr<engine::SpriteAtlas>> _atlases;
};

const AssetCheck check("tables", [](AssetReport& report) { TableCheck(report).Run(); });

}  // namespace

}  // namespace Taplo
