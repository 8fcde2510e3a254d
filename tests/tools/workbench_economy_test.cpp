// Guards that the page on the economy says what the tables and rules say, and that play bears it out.
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>

#include "engine/ui/Input.h"
#include "game/config/Economy.h"
#include "game/data/TileMatchGameData.h"
#include "game/gifts/FlyGiftBox.h"
#include "game/gifts/FlyGiftMgr.h"
#include "game/platform/ads/UIHouseAd.h"
#include "game/tilematch/UITileGame.h"
#include "game/ui/Dador.h"
#include "tests/tools/Life.h"
#include "tools/workbench/Earnings.h"
#include "tools/workbench/Player.h"
#include "tools/workbench/Stage.h"

namespace workbench {
namespace {

using Taplo::Dador;

// Picks a tile every three seconds, takes what bears a mark, and watches an advert for each flying gift.
class Unhurried : public Life {
public:
    using Life::Life;

    void Play(int minutes) {
        for (int second = 0; second < 60 * minutes; ++second) {
            Rest(1);
            Touch();
        }
    }

private:
    void Touch() {
        constexpr int kSecondsToPick = 3;
        ++_sincePick;
        if (const auto* page = CoveringPage()) {
            const auto* advert = dynamic_cast<const Taplo::UIHouseAd*>(page);
            const bool isRunning = advert && advert->WaitForEnd().IsPending();
            if (!isRunning && !Collect(*page)) LeadOn(*page);
        } else if (const auto* board = ReadyBoard(); board && !OpenGift() && !Collect(*Dador::GetPage(Taplo::UITileGame::Path))) {
            if (_sincePick >= kSecondsToPick && Pick(*board)) _sincePick = 0;
        }
    }
    static bool OpenGift() {
        const auto* sky = Dador::GetPage(Taplo::FlyGiftBox::Path);
        return sky && engine::The<Taplo::FlyGiftMgr>().GiftAmount() > 0 &&
               engine::The<engine::Input>().TapObject(*sky->Object().Find("sky_tr/anim/btn"));
    }

    int _sincePick = 0;
};

}  // namespace

TEST(EconomyTest, ThePageHoldsTheFiguresOfTheTables) {
    Stage stage;
    stage.WaitForGame();
    const Earnings earnings;
    std::ifstream file("assets/tables/ECONOMY.md");
    const std::string page(std::istreambuf_iterator(file), {});
    EXPECT_NE(page.find(earnings.Text()), std::string::npos) << "'./workbench economy' prints what ECONOMY.md has to hold:\n"
                                                             << earnings.Text();
    constexpr int kHour = Taplo::Economy::kHourOfPlay;
    EXPECT_NEAR(earnings.Of(180, Adverts::None) / 3, kHour, 0.1 * kHour);
    const Taplo::Economy shop(*Dador::GetCfg<Taplo::ShopCfg>());
    const double pair = shop.WorthOf(Taplo::RewardType::Hint) + shop.WorthOf(Taplo::RewardType::Shuffle);
    EXPECT_NEAR(pair, 4 * earnings.OfLevel(), 0.1 * pair) << "a hint and a shuffle cost what four levels pay";
}

TEST(EconomyTest, PlayBringsAsMuchAsThePageReckonsWith) {
    constexpr int kMinutes = 15, kLongDay = 100 * kMinutes;  // in which the adverts that come once a day hardly count
    Unhurried player(1);
    player.Play(1);
    Taplo::DataBase::InUse<Taplo::TileMatchGameData>()->CurLv = 12;  // from where on everything is there
    player.Play(kMinutes);
    const Earnings earnings;
    for (auto& [deed, source] : {std::pair("triple", "three alike"), {"flying gift", "flying gift"}}) {
        const double times = earnings.Times(source, kLongDay, Adverts::All) * kMinutes / kLongDay;
        EXPECT_NEAR(player.ledger.deeds[deed], times, 0.2 * times) << deed;
    }
}

}  // namespace workbench
