// Guards that every small game is fair: it pays what its list of chances says, once, whenever the game is killed.
#include <algorithm>
#include <cmath>
#include <deque>
#include <filesystem>
#include <map>
#include <vector>

#include <gtest/gtest.h>

#include "engine/files/Store.h"
#include "game/data/PlayerPrefsData.h"
#include "game/framework/core/Dador.h"
#include "game/minigames/PrizeGame.h"
#include "game/ui/page/PageManager.h"
#include "tests/engine/Soak.h"
#include "tests/engine/TempFolder.h"
#include "tools/workbench/Earnings.h"
#include "tools/workbench/Player.h"
#include "tools/workbench/Stage.h"

namespace workbench {
namespace {

using engine::The;
using Taplo::GameOfChance;
using Taplo::Prize;
using Taplo::RewardType;
using Wallet = Taplo::PlayerPrefsData;

using Drawn = std::pair<RewardType, int>;

bool Covers(const Taplo::PrizeRow& row, const Drawn& prize) {
    return prize.first == row.mType && prize.second >= row.mMinCount && prize.second <= row.mMaxCount;
}

// What a row of the list promises: of `draws`, so many pay its kind of prize in an amount between its smallest and largest.
// Other rows may pay some of these amounts, too.
struct Promise {
    Promise(const std::vector<Prize>& prizes, const Taplo::PrizeRow& row) {
        double weights = 0;
        for (auto& [other, drawn] : prizes) {
            weights += other->mProbability;
            if (other->mType != row.mType) continue;
            const int shared = std::min(row.mMaxCount, other->mMaxCount) - std::max(row.mMinCount, other->mMinCount) + 1;
            chance += other->mProbability * std::max(shared, 0) / (other->mMaxCount - other->mMinCount + 1);
        }
        chance /= weights;
    }
    double Expected(int draws) const { return draws * chance; }
    double Spread(int draws) const { return std::sqrt(draws * chance * (1 - chance)); }

    double chance = 0;
};

using Sums = std::map<RewardType, int>;
Sums Owned() {
    Sums sums;
    for (const RewardType currency : {RewardType::Coin, RewardType::Diamond, RewardType::Gold})
        sums[currency] = Wallet::GetBalance(currency);
    return sums;
}

constexpr int kFrames = 30;  // a second

}  // namespace

TEST(GamesOfChanceTest, EachPaysWhatItsListOfChancesSays) {
    constexpr double kSpreads = 5;
    const int draws = Soak::Rounds(50'000, 1'000'000);
    Stage stage;
    stage.WaitForGame();
    EXPECT_FALSE(GameOfChance::All().empty());
    for (GameOfChance* game : GameOfChance::All()) {
        SCOPED_TRACE(game->name);
        std::map<Drawn, int> paid;
        for (int i = 0; i < draws; ++i) {
            auto& record = game->Draw();
            const Drawn prize{record.PrizeType, record.PrizeAmount};
            ++paid[prize];
            record.PayPrize();
            ASSERT_EQ(Wallet::GetBalance(prize.first), prize.second);
            Wallet::Spend(prize.first, prize.second);
        }
        const auto prizes = game->Prizes();
        for (auto& [prize, times] : paid)
            EXPECT_TRUE(std::ranges::any_of(prizes, [&](auto& listed) { return Covers(*listed.row, prize); })) << prize.second;
        for (auto& listed : prizes) {
            const Taplo::PrizeRow& row = *listed.row;
            SCOPED_TRACE(row.mName);
            int count = 0;
            for (auto& [prize, times] : paid) count += Covers(row, prize) ? times : 0;
            const Promise promise(prizes, row);
            EXPECT_NEAR(count, promise.Expected(draws), kSpreads * promise.Spread(draws));
        }
    }
}

TEST(GamesOfChanceTest, EachPaysWhatTheEconomyReckonsWith) {
    constexpr int kDraws = 20'000;
    constexpr double kNear = 0.03;
    Stage stage;
    stage.WaitForGame();
    const Taplo::Economy shop(*Taplo::Dador::GetCfg<Taplo::ShopCfg>());
    const Earnings earnings;
    for (GameOfChance* game : GameOfChance::All()) {
        double sum = 0;
        for (int i = 0; i < kDraws; ++i) {
            const auto& record = game->Draw();
            sum += record.PrizeAmount * shop.WorthOf(record.PrizeType);
        }
        EXPECT_NEAR(sum / kDraws / earnings.Of(*game), 1, kNear) << game->name;
    }
}

// A long run looks at every moment, not at a few.
TEST(GamesOfChanceTest, EachPaysOnceWheneverTheGameIsKilled) {
    struct Moment {
        std::string name;
        Sums promised;
        TempFolder disk = {};
    };
    std::deque<Moment> moments;
    {
        Stage stage;
        stage.WaitForGame();
        for (GameOfChance* game : GameOfChance::All()) {
            Sums promised = Owned();
            dynamic_cast<Taplo::IFeatureManager&>(*game).Open();
            const auto& record = *game->GetRecord();
            promised[record.PrizeType] += record.PrizeAmount;
            for (int frame = 0; frame < kFrames || The<Taplo::PageManager>().IsPopupShown(); ++frame) {
                ASSERT_LT(frame, 60 * kFrames) << game->name << " does not end";
                The<engine::Loop>().WaitForLoads();
                The<engine::Loop>().Step(1.0f / kFrames);
                if (frame % (kFrames / 3) != 0) continue;
                auto& moment =
                    moments.emplace_back(fmt::format("{} after {:.1f} s", game->name, double(frame) / kFrames), promised);
                The<engine::Store>().Flush();
                std::filesystem::copy(stage.saveFolder, moment.disk.path, std::filesystem::copy_options::recursive);
                if (const auto* page = CoveringPage()) LeadOn(*page);
            }
            EXPECT_EQ(Owned(), promised) << game->name;
        }
    }
    for (std::size_t i = 0; i < moments.size(); i += Soak::IsLong() ? 1 : 9) {
        Stage stage({.saves = moments[i].disk.path});
        stage.WaitForGame();
        EXPECT_EQ(Owned(), moments[i].promised) << moments[i].name;
    }
}

}  // namespace workbench
