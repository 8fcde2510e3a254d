// Guards how the simulated player finds its way: by what he can see and reach on the page that lies on top, and by what page
// files mark.
#include "engine/ui/UiButton.h"
#include "tests/game/PageStage.h"
#include "tools/workbench/Player.h"

namespace workbench {

class PlayerTest : public Taplo::PageStage {
protected:
    // A pop-up with buttons, one below the other, that say when they are touched.
    void OpenPage(const std::string& name, const std::vector<std::string>& buttons) {
        std::string file =
            name + " anchor=stretch\n  + Canvas order=200\n  + PageBase _isPopup _isStackPopup=no\n  + TouchArea\n";
        for (std::size_t i = 0; i < buttons.size(); ++i)
            file += fmt::format("  {} at=0,{} size=100x100\n    + TouchArea\n    + UiButton\n", buttons[i], 300 - 150 * int(i));
        WritePage(name, file);
        for (auto* button : Open(name)->Object().GetAllBelow<engine::UiButton>(true))
            button->onClick.push_back([this, button] { touched.push_back(button->Object().Name()); });
        loop.Step(0.01f);
    }

    std::vector<std::string> touched;
};

TEST_F(PlayerTest, TouchesTheFirstMarkedElementOfTheTopmostPage) {
    EXPECT_EQ(CoveringPage(), nullptr);
    OpenPage("Below", {"below_btn tag=leadsOn"});
    OpenPage("Above", {"close_btn", "free_btn tag=leadsOn hidden", "claim_btn tag=leadsOn", "again_btn tag=leadsOn"});
    LeadOn(*CoveringPage());
    EXPECT_EQ(touched, std::vector<std::string>{"claim_btn"});
    CoveringPage()->Close();
    loop.Step(0.01f);
    LeadOn(*CoveringPage());
    EXPECT_EQ(touched.back(), "below_btn");
}

TEST_F(PlayerTest, TouchesNothingThatIsOutOfSightOrReach) {
    OpenPage("New", {"notch_btn", "near_btn", "beside_btn", "faded_btn"});  // one below the other
    const engine::SceneObject& page = CoveringPage()->Object();
    auto& screen = engine::The<engine::Screen>();
    screen.safeArea.max.y = screen.pixels.y - Pixel(0, 250).y;
    page.Find("beside_btn")->Rect()->SetAnchoredPosition({3000, 0});
    page.Find("faded_btn")->Add<engine::CanvasGroup>().SetAlpha(0);
    for (const engine::SceneObject* element : Touchables()) Touch(*element);
    EXPECT_EQ(touched, std::vector<std::string>{"near_btn"});
}

TEST_F(PlayerTest, TouchesWhatBearsAMark) {
    OpenPage("Gifts", {"taken_btn", "gift_btn", "hidden_btn hidden", "close_btn tag=leadsOn"});
    const engine::SceneObject& page = CoveringPage()->Object();
    EXPECT_FALSE(Collect(*CoveringPage()));
    for (const char* button : {"taken_btn", "gift_btn", "hidden_btn"})
        engine::SceneObject::Create("mark", page.Find(button)).tag = "toCollect";
    page.Find("taken_btn/mark")->SetActive(false);
    EXPECT_TRUE(Collect(*CoveringPage()));
    EXPECT_EQ(touched, std::vector<std::string>{"gift_btn"});
}

TEST_F(PlayerTest, RubsAllOfWhatTakesDrags) {
    static std::vector<engine::Vec2> rubbed;
    struct Paper : engine::Component {
        unsigned Taking() const override { return engine::TakesDrag; }
        void Drag(const engine::PointerEvent& event) override {
            for (float part = 0; part < 1; part += 0.01f) rubbed.push_back(event.world - event.delta * part);
        }
    };
    WritePage("Card",
              "Card anchor=stretch\n  + Canvas order=200\n  + PageBase _isPopup\n"
              "  paper at=0,100 size=600x800 tag=leadsOn\n    + TouchArea\n");
    Open("Card")->Object().Find("paper")->Add<Paper>();
    loop.Step(0.01f);
    LeadOn(*CoveringPage());
    for (float x = -300; x <= 300; x += 50)
        for (float y = -300; y <= 500; y += 50)
            EXPECT_TRUE(std::ranges::any_of(rubbed, [&](auto place) { return (place - engine::Vec2{x, y}).Length() < 60; }))
                << x << " " << y;
}

TEST_F(PlayerTest, IsCuriousAboutEachButtonOnceAndGoesOnLast) {
    OpenPage("Below", {"below_btn"});
    OpenPage("Above", {"close_btn tag=leadsOn", "free_btn", "none_btn hidden", "free_btn"});
    Curiosity curiosity;
    const auto touchAll = [&](int times) {
        while (curiosity.Touch(times)) {
        }
        return std::exchange(touched, {});
    };
    EXPECT_EQ(touchAll(1), (std::vector<std::string>{"free_btn", "free_btn", "close_btn"}));
    CoveringPage()->Close();
    loop.Step(0.01f);
    EXPECT_EQ(touchAll(1), std::vector<std::string>{"below_btn"});
    EXPECT_EQ(touchAll(2), std::vector<std::string>{"below_btn"});
}

TEST_F(PlayerTest, StopsAtAPageThatMarksNothing) {
    OpenPage("New", {"close_btn"});
    try {
        LeadOn(*CoveringPage());
        FAIL() << "it went on";
    } catch (const std::runtime_error& stop) {
        EXPECT_EQ(std::string(stop.what()), "New is open, and its file marks no element with tag=leadsOn");
    }
    EXPECT_TRUE(touched.empty());
}

TEST_F(PlayerTest, FindsAnElementByNameAndSaysWhatCoversIt) {
    OpenPage("Below", {"below_btn", "both_btn"});
    OpenPage("Above", {"above_btn", "both_btn hidden"});
    EXPECT_EQ(TouchPlace("above_btn"), Pixel(0, 300));
    const auto mistakeOf = [](const char* element) {
        try {
            TouchPlace(element);
        } catch (const std::runtime_error& mistake) {
            return std::string(mistake.what());
        }
        return std::string();
    };
    EXPECT_NE(mistakeOf("both_btn").find("Above lies over it"), std::string::npos) << mistakeOf("both_btn");
    EXPECT_EQ(mistakeOf("none_btn"), "no page shows 'none_btn'");
}

}  // namespace workbench
