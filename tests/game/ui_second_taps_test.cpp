// Guards that a tap which was meant for what was there before costs nothing, and that nobody else has to wait for that.
#include "game/ui/page/SecondTaps.h"
#include "game/ui/widgets/ButtonUtil.h"
#include "tests/game/PageStage.h"

namespace Taplo {
namespace {

class SecondTapsTest : public PageStage {
protected:
    SecondTapsTest() {
        WritePage("Page", "Page stretch\n  + Canvas order=200\n  + PageBase _isPopup\n  + TouchArea\n");
        for (const char* button : {"dear", "advert", "free"}) {
            const float y = -200 * float(taps.size());
            taps[button] = 0;
            auto& object = MakeTouchable(button, {0, y}, {300, 100}, The<PageManager>().PageRoot());
            ButtonUtil::SetBtnFunc(AddNode<Button>(object), [this, button] { ++taps[button]; });
        }
        Find("dear").Add<Costs>();
        MakeRect("badge", {100, 40}, {40, 40}, &Find("advert")).Add<Costs>();
    }
    static engine::SceneObject& Find(std::string_view button) { return *The<PageManager>().PageRoot()->Find(button); }
    // Which of them answer to a tap.
    std::string Answering() {
        std::string answers;
        for (auto& [button, count] : taps) {
            const int before = count;
            input.TapObject(Find(button));
            if (count > before) answers += button + " ";
        }
        return answers;
    }

    std::map<std::string, int> taps;
};

constexpr const char* kAll = "advert dear free ";

TEST_F(SecondTapsTest, WhatCostsSomethingRestsWhenAPageHasGone) {
    EXPECT_EQ(Answering(), kAll);
    PageBase* page = Open("Page");
    Steps(2);
    input.Tap(input.MiddleOf(page->Object()));
    page->Leave();
    Steps(0.4f);
    EXPECT_EQ(Answering(), "free ") << "as soon as one can see it";
    Steps(0.4f);
    EXPECT_EQ(Answering(), "free ");
    Find("advert").Find("badge")->SetActive(false);
    EXPECT_EQ(Answering(), "advert free ") << "it starts none for now";
    Find("advert").Find("badge")->SetActive(true);
    Steps(0.2f);
    EXPECT_EQ(Answering(), kAll);
}

TEST_F(SecondTapsTest, ItRestsWhenAPageHasCome) {
    input.TapObject(Find("free"));
    PageBase* page = Open("Page");
    auto& buy = MakeTouchable("buy", {0, 0}, {300, 100}, &page->Object());
    buy.Add<Costs>();
    int bought = 0;
    ButtonUtil::SetBtnFunc(AddNode<Button>(buy), [&] { ++bought; });
    for (int tap = 0; tap < 8; ++tap) {
        input.TapObject(buy);
        Steps(0.1f);
    }
    EXPECT_EQ(bought, 0);
    Steps(0.2f);
    for (int tap = 0; tap < 2; ++tap) input.TapObject(buy);
    EXPECT_EQ(bought, 2) << "whoever wants two gets two";
}

TEST_F(SecondTapsTest, WhoeverHasSeenWhatIsThereIsHeard) {
    PageBase* page = Open("Page");
    Steps(2);
    page->Close();  // by itself, or long after he has asked for it
    Steps(0.3f);
    EXPECT_EQ(Answering(), "free ");
    Steps(0.2f);
    EXPECT_EQ(Answering(), kAll);
}

// He taps on while it rests, and lifts his finger when it does not any more.
TEST_F(SecondTapsTest, ItGoesByWhenTheFingerComesDown) {
    PageBase* page = Open("Page");
    Steps(1);
    page->Close();
    loop.Step(0.01f);
    const engine::Vec2 place = input.MiddleOf(Find("dear"));
    input.Press(place);
    Steps(1);
    input.Release(place);
    EXPECT_EQ(taps["dear"], 0);
    EXPECT_EQ(Answering(), kAll);
}

}  // namespace
}  // namespace Taplo
