// Guards the slot machine: it pays what it shows, once, whatever happens meanwhile, and nobody watches an advert for nothing.
#include <cstdlib>
#include <set>

#include "engine/core/Random.h"
#include "engine/files/Preferences.h"
#include "engine/files/Store.h"
#include "engine/platform/Haptics.h"
#include "engine/ui/Label.h"
#include "game/data/PlayerPrefsData.h"
#include "game/data/TileMatchGameData.h"
#include "game/minigames/slots/SlotsItem.h"
#include "game/minigames/slots/SlotsManager.h"
#include "game/platform/ads/AdController.h"
#include "game/rewards/UICommonReward.h"
#include "game/rewards/UIGetAwardMulti.h"
#include "tests/engine/LogWatch.h"
#include "tests/game/AfterKill.h"
#include "tests/game/BoundPage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {
namespace {

class SlotsTest : public BoundPages<> {
protected:
    SlotsTest() {
        assets.Register<engine::SpriteAtlas>({".atlas", {}, &MakeSymbols});
        folder.Write("Slots/SlotsAtlas.atlas", "");
        TakePage("Slots/UISlots");
        WriteBoundPage<UICommonReward>();
        WriteBoundPage<UIGetAwardMulti>();
        RegisterTable<SlotsCfg>(assets);
        UseTable(ReadAsset("tables/Dador/Cfgs/SlotsCfg.table"));
        The<AdController>().Init();
    }
    ~SlotsTest() override { store.Commit(); }

    void UseTable(const std::string& table) {
        store.Commit();
        folder.Write("Dador/Cfgs/SlotsCfg.table", table);
        Dador::ClearCfg();
        slots.Init();
    }
    void Run(float seconds) {
        for (; seconds > 0; seconds -= 0.05f) {
            loop.WaitForLoads();
            loop.Step(0.05f);
        }
    }
    static PageBase* RewardPage() {
        PageBase* page = Dador::GetPage(UICommonReward::Path);
        return page ? page : Dador::GetPage(UIGetAwardMulti::Path);
    }
    static void Claim(const PageBase& page) {
        const engine::SceneObject* button = page.Object().Find("root_node/claim_btn");
        The<engine::Input>().TapObject(button ? *button : *page.Object().Find("root_node/nothanks_btn"));
    }

    // What stands on the line of each reel: its picture and its amount.
    struct Shown {
        std::vector<std::string> pictures;
        int amount = 0;
    };
    static Shown ReadLine() {
        Shown shown;
        for (const auto* reel : Dador::GetPage("Slots/UISlots")->Object().GetAllBelow<SlotsItem>()) {
            for (const engine::SceneObject* cell : reel->Object().Children()) {
                const auto* amount = cell->Find("amount_txt");
                if (!amount || std::abs(cell->Rect()->AnchoredPosition().y) > 1) continue;
                const auto& picture = cell->Get<engine::Image>()->sprite;
                shown.pictures.push_back(picture ? picture->name : "");
                std::string digits = amount->IsActive() ? amount->Get<engine::Label>()->Text() : "0";
                std::erase(digits, ',');
                shown.amount += std::stoi(digits);
            }
        }
        return shown;
    }
    static std::shared_ptr<engine::Asset> MakeSymbols(const std::string&, const std::string&) {
        auto atlas = std::make_shared<engine::SpriteAtlas>();
        for (const char* name : {"slots_coin", "slots_coins", "slots_diamond", "slots_diamonds", "slots_gold", "slots_clover"}) {
            auto sprite = std::make_shared<engine::Sprite>();
            sprite->name = name;
            atlas->sprites[name] = sprite;
        }
        return atlas;
    }

    engine::Random random{1};
    engine::Store store{(folder.path / "save").string()};
    engine::Preferences preferences;
    ScriptedAds ads;
    std::unique_ptr<engine::Haptics> haptics = engine::MakeHaptics();
    SlotsManager& slots = The<SlotsManager>();
};

}  // namespace

TEST_F(SlotsTest, TheReelsShowWhatIsPaidAndItIsPaidOnceWheneverTheGameIsKilled) {
    for (int spin = 0; spin < 25; ++spin) {
        slots.Open();
        const Prize prize = slots.HitPrize();
        const RewardType type = prize.row->mType;
        SCOPED_TRACE(fmt::format("{} {}", prize.amount, prize.row->mName));
        const int before = PlayerPrefsData::GetBalance(type);
        for (int step = 0; !RewardPage(); ++step) {
            ASSERT_LT(step, 40) << "the reels do not stop";
            slots.Open();  // of no use
            Run(0.25f);
            if (spin == 0)
                EXPECT_EQ(AfterKill<SlotsData>(store, [&](auto&) { return PlayerPrefsData::GetBalance(type); }),
                          before + prize.amount);
        }
        const Shown shown = ReadLine();
        EXPECT_EQ(shown.pictures, std::vector(3, prize.row->mIcon));
        EXPECT_EQ(shown.amount, prize.amount);

        Run(0.5f);
        Claim(*RewardPage());
        Run(2);
        EXPECT_EQ(PlayerPrefsData::GetBalance(type), before + prize.amount);
        ASSERT_FALSE(The<PageManager>().IsPopupShown());
    }
    EXPECT_EQ(slots.data->Count, 25);
}

TEST_F(SlotsTest, APageThatGoesInTheMiddlePaysAndTheNextSpinIsAnotherOne) {
    const std::pair<const char*, std::function<void(PageBase&)>> ways[]{
        {"closed", [](PageBase& page) { page.Close(); }},
        {"hidden", [](PageBase& page) { page.Object().SetActive(false); }},
        {"destroyed", [](PageBase& page) { page.Object().Destroy(); }},
    };
    for (auto& [way, go] : ways) {
        for (const float seconds : {0.3f, 2.0f, 5.0f, 8.0f}) {
            SCOPED_TRACE(fmt::format("{} after {} s", way, seconds));
            slots.Open();
            const Prize prize = slots.HitPrize();
            const int before = PlayerPrefsData::GetBalance(prize.row->mType);
            Run(seconds);
            go(*Dador::GetPage("Slots/UISlots"));
            Run(1);
            if (PageBase* page = RewardPage()) Claim(*page);
            Run(2);
            EXPECT_EQ(PlayerPrefsData::GetBalance(prize.row->mType), before + prize.amount);
            EXPECT_FALSE(slots.IsPlaying());
            EXPECT_FALSE(The<PageManager>().IsPopupShown());
        }
    }
}

TEST_F(SlotsTest, TheBackKeyLeadsOutAtAnyMomentAndUsesNothingUp) {
    slots.Open();
    Run(0.3f);
    input.Press(engine::Key::Back);
    Run(1);
    EXPECT_FALSE(slots.IsPlaying());
    EXPECT_TRUE(slots.IsNextFree()) << "the spin has not begun";
    EXPECT_EQ(PlayerPrefsData::GetDiamond() + PlayerPrefsData::GetCoins() + PlayerPrefsData::GetGold(), 0);

    for (const float seconds : {1.5f, 0.3f, 3.0f, 4.5f, 5.5f}) {  // the first one is free, the others follow an advert
        SCOPED_TRACE(seconds);
        slots.Open();
        const Prize prize = slots.HitPrize();
        const int before = PlayerPrefsData::GetBalance(prize.row->mType);
        Run(seconds);
        input.Press(engine::Key::Back);
        input.Press(engine::Key::Back);
        Run(0.5f);
        ASSERT_TRUE(RewardPage()) << "he need not wait for it";
        Claim(*RewardPage());
        Run(1.5f);
        EXPECT_EQ(PlayerPrefsData::GetBalance(prize.row->mType), before + prize.amount);
        EXPECT_FALSE(slots.IsPlaying());
        EXPECT_FALSE(The<PageManager>().IsPopupShown());
    }
}

// Or he would turn back until the best prize is due.
TEST_F(SlotsTest, WhatStandsThereBeforeTheSpinDoesNotTellItsEnd) {
    std::set<std::string> ends;
    std::set<std::pair<std::string, std::vector<std::string>>> looks;
    for (int look = 0; look < 30; ++look) {
        slots.Open();
        Run(0.1f);
        const std::string& end = slots.HitPrize().row->mIcon;
        ends.insert(end);
        looks.emplace(end, ReadLine().pictures);
        input.Press(engine::Key::Back);
        Run(1);
        ASSERT_TRUE(slots.IsNextFree());
    }
    EXPECT_GT(looks.size(), 2 * ends.size());
}

TEST_F(SlotsTest, BesideTheMachineStandsWhatIsPaid) {
    UseTable(
        "mId  mCatalog  mName  mType    mProbability  mMinCount  mMaxCount  mIcon\n"
        "1    1         -      Diamond  1             4000       6000       slots_diamonds\n"
        "2    1         -      Diamond  1             5000       5000       slots_clover\n");
    slots.Open();
    Run(0.1f);
    const engine::SceneObject& page = Dador::GetPage("Slots/UISlots")->Object();
    EXPECT_EQ(page.Find("root_node/descL_node/count_txt")->Get<engine::Label>()->Text(), "5,000");
    EXPECT_FALSE(page.Find("root_node/descR_node")->IsActive());
}

TEST_F(SlotsTest, WhoReadsTheChancesMissesNothing) {
    WritePage("List", "List stretch\n  + Canvas order=200\n  + PageBase\n");
    slots.Open();
    Run(2);
    PageBase* list = Open("List");
    Run(20);
    EXPECT_FALSE(RewardPage());
    const engine::SceneObject& joy = *Dador::GetPage("Slots/UISlots")->Object().Find("root_node/machine_tr/frame/hitAnim_tr");
    EXPECT_FALSE(joy.IsActive());
    list->Close();
    Run(0.5f);
    EXPECT_TRUE(joy.IsActive());
    Run(2);
    ASSERT_TRUE(RewardPage());
    RewardPage()->Close();
    Run(1);
    EXPECT_FALSE(slots.IsPlaying());
}

TEST_F(SlotsTest, WithoutAPrizeTheReelsNeverStopOnThreeAlike) {
    UseTable(
        "mId  mCatalog  mName  mType    mProbability  mMinCount  mMaxCount  mIcon\n"
        "1    1         -      Empty    1             0          0          -\n"
        "2    1         -      Diamond  0.01          500        500        slots_diamond\n"
        "3    2         -      Gold     50            500        500        slots_gold\n");
    for (int draw = 0; draw < 1000; ++draw) {
        slots.Draw();
        const auto [first, second, third] = slots.Line();
        EXPECT_EQ(first == second && second == third, slots.HasWon());
    }
    do slots.Open();
    while (slots.HasWon());
    Run(6);
    const engine::SceneObject& words = *Dador::GetPage("Slots/UISlots")->Object().Find("root_node/descButtom_node/desc_txt");
    EXPECT_EQ(words.Get<engine::Label>()->Text(), "Not this time. Good luck next time!");
    Run(4);
    EXPECT_FALSE(The<PageManager>().IsPopupShown()) << "it goes without a reward page";
}

TEST_F(SlotsTest, WithoutAPictureItStaysClosedAndTheLogSaysWhy) {
    LogWatch log(engine::LogLevel::Error);
    UseTable(
        "mId  mCatalog  mName  mType    mProbability  mMinCount  mMaxCount  mIcon\n"
        "1    1         -      Diamond  1             500        500        slots_diamond\n"
        "2    1         -      Diamond  1             500        500        slots_unicorn\n");
    EXPECT_EQ(log.Count("Slots/SlotsAtlas/slots_unicorn"), 1);
    slots.Open();
    Run(10);
    EXPECT_EQ(PlayerPrefsData::GetDiamond(), 0);
    EXPECT_EQ(slots.data->Count, 0);
}

TEST_F(SlotsTest, TheFirstSpinOfADayIsFreeAndEachOfNineMoreCostsOneAdvert) {
    WritePage("Row",
              "Row stretch\n  + Canvas order=0\n  + PageBase\n  row stretch\n    + EntryRow\n"
              "    slots_btn hidden\n      + TouchArea\n      mark_tr hidden\n      slotsAd_tr hidden\n");
    const auto game = TileMatchGameData::CreateInstance();
    game->CurLv = 5;
    const engine::SceneObject& button = *Open("Row")->Object().Find("row/slots_btn");
    const engine::SceneObject& badge = *button.Find("slotsAd_tr");
    const auto hammer = [&] {
        for (int taps = 0; taps < 10; ++taps) {
            input.TapObject(button);
            scheduler.RunReady();
        }
        Run(0.5f);
    };
    for (int day = 0; day < 2; ++day) {
        Run(0.5f);
        EXPECT_FALSE(badge.IsActive());
        for (int spin = 0; spin < 10; ++spin) {
            SCOPED_TRACE(fmt::format("day {}, spin {}", day, spin));
            ads.requests.clear();
            hammer();
            if (spin > 0) {
                ASSERT_EQ(ads.requests.size(), 1u);
                EXPECT_EQ(slots.data->TodayGetIADCount, spin) << "before the advert was watched";
                ads.Tell(AdEvent::Step::Hidden);
                Run(0.5f);
                EXPECT_FALSE(slots.IsPlaying()) << "it was broken off";
                hammer();
                ads.Tell(AdEvent::Step::Rewarded);
                Run(0.5f);
            }
            ASSERT_TRUE(slots.IsPlaying());
            EXPECT_EQ(ads.requests.size(), spin > 0 ? 2u : 0u);
            Dador::GetPage("Slots/UISlots")->Close();
            Run(0.5f);
            EXPECT_EQ(badge.IsActive(), spin < 9);
        }
        EXPECT_FALSE(button.IsActive());
        clock.SetUnixSeconds(clock.UnixSeconds() + 86400);
        slots.CheckNewDay();
    }
}

}  // namespace Taplo
