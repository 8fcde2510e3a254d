// Guards the Surprise Card: it holds what its table promises and pays what it shows, whatever the player or a kill does to it.
#include <map>

#include "engine/core/Random.h"
#include "engine/draw/Text.h"
#include "engine/platform/Haptics.h"
#include "game/config/Tables.h"
#include "game/data/PlayerPrefsData.h"
#include "game/minigames/card/RewardItem.h"
#include "game/minigames/card/ScratchCardManager.h"
#include "game/minigames/card/Scratchers.h"
#include "game/minigames/card/ScratchersEnterBtn.h"
#include "game/minigames/card/UIScrapingCard.h"
#include "game/platform/SdkManager.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/AfterKill.h"
#include "tests/game/AnalyticsWatch.h"
#include "tests/game/LocaleStage.h"

namespace Taplo {
namespace {

using Wallet = PlayerPrefsData;

class CardTest : public LocaleStage {
protected:
    CardTest() {
        RegisterTables(assets);
        folder.Write("Dador/Cfgs/ScrapingCardCfg.table", ReadAsset("tables/Dador/Cfgs/ScrapingCardCfg.table"));
        for (const char* path : {"ScrapingCard/UIScrapingCard", "ScrapingCard/ScratchersEnterBtn"}) TakePage(path);
        cards.Init();
    }
    ~CardTest() override {
        if (page) page->Close();
    }

    UIScrapingCard* OpenCard() {
        cards.Open();
        page = nullptr;
        for (int frame = 0; frame < 100 && !page; ++frame) {
            loop.WaitForLoads();
            loop.Step(0.01f);
            page = static_cast<UIScrapingCard*>(The<PageManager>().GetPage("ScrapingCard/UIScrapingCard"));
        }
        prize = {cards.data->PrizeType, cards.data->PrizeAmount};
        before = Has();
        return page.Get();
    }
    std::map<RewardType, int> Has() const { return {{Coin, Wallet::GetCoins()}, {Diamond, Wallet::GetDiamond()}}; }
    std::map<RewardType, int> Promised() const {
        auto promised = before;
        promised[prize.type] += prize.amount;
        return promised;
    }
    // What a player adds up on the card.
    int SumShown() const {
        int sum = 0;
        for (auto* cell : page->Object().GetAllBelow<RewardItem>()) {
            std::string amount = cell->count->Text();
            std::erase(amount, ',');
            sum += std::stoi(amount);
        }
        return sum;
    }
    engine::SceneObject& Paper() const { return page->Object().GetAllBelow<Scratchers>(true)[0]->Object(); }
    // In lines from edge to edge, until the card says that it is enough.
    void RubOff(int finger = 0, float speed = 200) {
        const engine::Vec2 middle = engine::Input::MiddleOf(Paper());
        input.Press(middle + engine::Vec2{-400, -400}, finger);
        for (float y = -400; y < 400 && cards.data->CanMainUse; y += 70)
            for (float x = -400; x <= 400 && cards.data->CanMainUse; x += speed) {
                input.Move(middle + engine::Vec2{x, y}, finger);
                loop.Step(0.02f);
            }
        input.Release(middle, finger);
    }

    static constexpr RewardType Coin = RewardType::Coin, Diamond = RewardType::Diamond;
    engine::TextPainter texts{TextFontFolder()};
    engine::Random random{1};
    std::unique_ptr<engine::Haptics> haptics = engine::MakeHaptics();
    ScratchCardManager& cards = The<ScratchCardManager>();
    Ref<UIScrapingCard> page;
    ScratchCell prize;
    std::map<RewardType, int> before;
};

}  // namespace

TEST_F(CardTest, NineCellsOfOneKindMakeUpItsAmount) {
    for (int i = 0; i < 10'000; ++i) {
        const Prize card = DrawPrize<ScrapingCardCfg>();
        const auto cells = ScratchCard::Deal(card);
        ASSERT_EQ(cells.size(), 9u);
        int sum = 0;
        for (auto& cell : cells) {
            ASSERT_EQ(cell.type, card.row->mType);
            ASSERT_GE(cell.amount, 100);
            sum += cell.amount;
        }
        ASSERT_EQ(sum, card.amount);
    }
}

TEST_F(CardTest, PaysWhatItShowsOnceItIsRubbedOff) {
    for (int card = 0; card < 6; ++card) {
        SCOPED_TRACE(card);
        OpenCard();
        EXPECT_EQ(SumShown(), prize.amount);
        if (card > 0) {
            RubOff();
            EXPECT_EQ(Paper().Get<Scratchers>()->WipedShare(), 0) << "the lock is still on it";
        }
        Steps(1.6f);
        RubOff(card % 3, card % 2 ? 200 : 800);
        EXPECT_FALSE(cards.data->CanMainUse) << "it opens before all is off";
        EXPECT_GT(Paper().Get<Scratchers>()->WipedShare(), 0.65f);
        EXPECT_LT(Paper().Get<Scratchers>()->WipedShare(), 0.8f);
        Steps(4);
        EXPECT_FALSE(page);
        EXPECT_EQ(Has(), Promised());
        EXPECT_EQ(cards.data->TotalMainCount, card + 1);
    }
}

TEST_F(CardTest, ATouchThatIsNoStrokeLeavesThePaperWhole) {
    OpenCard();
    Steps(2);
    for (const float x : {-300, 0, 300}) input.Tap(engine::Input::MiddleOf(Paper()) + engine::Vec2{x, x});
    EXPECT_EQ(Paper().Get<Scratchers>()->WipedShare(), 0);
}

TEST_F(CardTest, TwoFingersRubOffALineEach) {
    OpenCard();
    Steps(1);
    const engine::Vec2 middle = engine::Input::MiddleOf(Paper());
    for (const int finger : {0, 1}) input.Press(middle + engine::Vec2{finger ? 300.0f : -300.0f, -300}, finger);
    for (float y = -300; y <= 300; y += 50)
        for (const int finger : {0, 1}) input.Move(middle + engine::Vec2{finger ? 300.0f : -300.0f, y}, finger);
    const float share = Paper().Get<Scratchers>()->WipedShare();
    EXPECT_GT(share, 0.2f);
    EXPECT_LT(share, 0.35f) << "nothing is wiped between them";
}

TEST_F(CardTest, IsPaidAndCountedOnceWheneverTheGameIsKilledAndHoweverOftenThePlayerTaps) {
    for (int card = 0; card < 4; ++card) {
        OpenCard();
        for (int step = 0; page; ++step) {
            ASSERT_LT(step, 100) << "the page stays";
            const auto left =
                AfterKill<ScCardData>(store, [this](ScCardData& data) { return std::pair(Has(), data.TotalMainCount); });
            ASSERT_EQ(left, std::pair(Promised(), card + 1)) << "after " << step << " steps";
            for (const char* button : {"nothanks_btn", "close_btn"})
                if (page) input.TapObject(*page->Object().Find("root_node/panScCard")->Find(button));
            if (card == 1 && std::exchange(cards.data->InUse, true)) input.Press(engine::Key::Back);  // he has begun
            if (card == 2 && step == 20) page->Close();
            Steps(0.1f);
        }
        Steps(2);
        EXPECT_EQ(Has(), Promised());
        EXPECT_EQ(Wallet::GetShownBalance(prize.type), Wallet::GetBalance(prize.type));
        EXPECT_EQ(cards.data->TotalMainCount, card + 1);
    }
}

TEST_F(CardTest, AnUntouchedOneWaitsForWhoeverTurnsBack) {
    for (const float after : {0.1f, 2.0f, 5.0f}) {
        OpenCard();
        EXPECT_EQ(cards.data->LeftToday(), 2);
        Steps(after);
        for (int times = 0; times < 3; ++times) input.Press(engine::Key::Back);
        const engine::Vec2 paper = engine::Input::MiddleOf(Paper());
        input.Press(paper);
        for (const float way : {100.0f, 200.0f}) input.Move(paper + engine::Vec2{way, 0});
        input.Release(paper);
        EXPECT_FALSE(cards.data->InUse) << "it is on its way out";
        const auto expectNothingLost = [&](const ScCardData& data) {
            EXPECT_EQ(data.LeftToday(), 3);
            EXPECT_EQ(data.TotalMainCount, 0);
            EXPECT_EQ(Has(), before);
            return true;
        };
        AfterKill<ScCardData>(store, expectNothingLost);
        Steps(1);
        EXPECT_FALSE(page);
        expectNothingLost(*cards.data);
    }
}

TEST_F(CardTest, TheOneThatTilesHaveWonIsNotReplacedByATapOnTheWayToIt) {
    cards.Draw();
    const int drawn = cards.data->PrizeAmount;
    cards.Play().Forget();
    OpenCard();
    EXPECT_EQ(prize.amount, drawn);
    EXPECT_EQ(Has()[prize.type], 0);
}

TEST_F(CardTest, TheButtonPulsesOnceAndIsAsLargeAsBefore) {
    auto& button = *assets.LoadNow<engine::Template>("ScrapingCard/ScratchersEnterBtn")->Build().Get<ScratchersEnterBtn>();
    button.ShowBtnAnim();
    Steps(0.25f);
    EXPECT_EQ(button.Object().LocalScale().x, 1);
    Steps(0.25f);
    EXPECT_NEAR(button.Object().LocalScale().x, 1.25f, 0.1f);
    Steps(1);
    EXPECT_EQ(button.Object().LocalScale().x, 1);
}

TEST_F(CardTest, TheButtonOpensThreeCardsADay) {
    AnalyticsWatch analytics;
    auto& button = *assets.LoadNow<engine::Template>("ScrapingCard/ScratchersEnterBtn")->Build().Get<ScratchersEnterBtn>();
    for (int left = 3; left > 0; --left) {
        EXPECT_EQ(button.CardTime->Text(), std::to_string(left));
        EXPECT_TRUE(button.scratch->IsActive());
        cards.Draw().PayPrize();  // won on the board: those come on top
        cards.FinishCard();
        EXPECT_EQ(button.CardTime->Text(), std::to_string(left));
        button.Click();
        OpenCard();
        ASSERT_TRUE(page);
        page->Close();
        Steps(0.1f);
    }
    EXPECT_FALSE(button.scratch->IsActive());
    EXPECT_TRUE(button.tomorrow->IsActive());
    button.Click();
    Steps(0.5f);
    EXPECT_FALSE(The<PageManager>().GetPage("ScrapingCard/UIScrapingCard"));
    OpenCard();
    EXPECT_TRUE(page) << "one that was won on the board always opens";
    page->Close();
    clock.SetUnixSeconds(clock.UnixSeconds() + 90'000);
    button.Click();
    EXPECT_EQ(button.CardTime->Text(), "3");
}

}  // namespace Taplo
