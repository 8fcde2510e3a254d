// Guards how lists and sliders follow the finger: the content stays under it, swings on, springs back at its ends,
// and taps on what lies in it still work.
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiButton.h"
#include "tests/engine/UiStage.h"

namespace engine {
namespace {

// A window of 400 by 600 units onto a column of 400 by 2000, with a button at the top.
class ScrollTest : public UiStage {
protected:
    ScrollTest() {
        auto& rect = *content.Rect();
        rect.SetAnchorMin({0.5f, 1});
        rect.SetAnchorMax({0.5f, 1});
        rect.SetPivot({0.5f, 1});
        rect.SetAnchoredPosition({0, 0});
        view.content = content;
        button.onClick.push_back([this] { ++clicks; });
    }
    float Offset() const { return content.Rect()->AnchoredPosition().y; }
    void DragTo(float y, int frames) {
        for (int i = 1; i <= frames; ++i) {
            input.Move(Pixel(0, y * float(i) / float(frames)));
            loop.Step(0.01f);
        }
    }

    SceneObject& window = MakeTouchable("window", {0, 0}, {400, 600});
    SceneObject& content = MakeRect("content", {0, 0}, {400, 2000}, &window);
    ScrollView& view = window.Add<ScrollView>();
    UiButton& button = MakeTouchable("button", {0, 1000 - 300}, {400, 100}, &content).Add<UiButton>();
    int clicks = 0;
};

TEST_F(ScrollTest, TheContentStaysUnderTheFingerAndSwingsOn) {
    input.Press(Pixel(0, 0));
    DragTo(200, 20);
    EXPECT_NEAR(Offset(), 190, 11) << "all but the threshold";
    input.Release(Pixel(0, 200));
    const float released = Offset();
    Steps(0.2f);
    EXPECT_GT(Offset(), released + 50);
    Steps(5);
    const float rest = Offset();
    Steps(1);
    EXPECT_EQ(Offset(), rest);
    EXPECT_EQ(clicks, 0);
}

TEST_F(ScrollTest, ItResistsBeyondItsEndsAndSpringsBack) {
    input.Press(Pixel(0, 0));
    DragTo(-300, 10);
    EXPECT_LT(Offset(), -50);
    EXPECT_GT(Offset(), -200);
    input.Release(Pixel(0, -300));
    Steps(1);
    EXPECT_NEAR(Offset(), 0, 0.01f);
    EXPECT_EQ(view.Position().y, 0);
}

TEST_F(ScrollTest, HiddenUnderTheFingerItSpringsBackAllTheSame) {
    input.Press(Pixel(0, 0));
    DragTo(-300, 10);
    window.SetActive(false);
    input.Release(Pixel(0, -300));
    window.SetActive(true);
    Steps(1);
    EXPECT_NEAR(Offset(), 0, 0.01f);
}

TEST_F(ScrollTest, ATouchStopsIt) {
    input.Press(Pixel(0, -200));
    DragTo(100, 10);
    input.Release(Pixel(0, 100));
    Steps(0.05f);
    input.Press(Pixel(0, 0));
    const float stopped = Offset();
    Steps(0.5f);
    EXPECT_EQ(Offset(), stopped);
}

TEST_F(ScrollTest, ATouchThatStopsItIsNoTap) {
    for (const float pull : {100.0f, -300.0f}) {  // it swings on, or comes back from beyond its end
        input.Press(Pixel(0, 0));
        DragTo(pull, 10);
        input.Release(Pixel(0, pull));
        Steps(0.05f);
        EXPECT_TRUE(input.TapObject(button.Object()));
        EXPECT_EQ(clicks, 0);
        Steps(2);
    }
    EXPECT_TRUE(input.TapObject(button.Object()));
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollTest, ATapOnItsContentIsAClick) {
    EXPECT_TRUE(input.TapObject(button.Object()));
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollTest, PlacesCanBeSetAndFound) {
    view.SetPosition({0, 1});
    EXPECT_NEAR(Offset(), 1400, 0.01f);
    EXPECT_NEAR(view.Position().y, 1, 0.001f);
    view.ScrollTo(button.Object());
    EXPECT_NEAR(Offset(), 250, 0.01f) << "the button's top at the window's top";
    view.SetPosition({0, 5});
    EXPECT_NEAR(Offset(), 1400, 0.01f);
}

TEST_F(ScrollTest, ContentThatFitsLiesByItsPivot) {
    content.Rect()->SetSize({400, 100});
    content.Rect()->SetAnchoredPosition({0, -200});
    Steps(1);
    EXPECT_NEAR(Offset(), 0, 0.01f);
}

TEST_F(UiStage, ASliderFollowsTheFinger) {
    auto& object = MakeTouchable("slider", {0, 0}, {200, 40});
    auto& fill = MakeRect("fill", {0, 0}, {0, 40}, &object);
    fill.Rect()->SetAnchorMin({0, 0.5f});
    auto& slider = object.Add<Slider>();
    slider.fill = fill;
    slider.low = 0;
    slider.high = 10;
    slider.isWhole = true;
    std::vector<float> heard;
    slider.onChanged = [&](float value) { heard.push_back(value); };

    input.Press(Pixel(-50, 0));
    input.Move(Pixel(0, 0));
    input.Move(Pixel(300, 0));
    input.Release(Pixel(300, 0));
    EXPECT_EQ(heard, (std::vector<float>{3, 5, 10}));
    EXPECT_EQ(fill.Rect()->AnchorMax().x, 1);

    slider.isInteractable = false;
    input.Tap(Pixel(0, 0));
    slider.isInteractable = true;
    auto& group = object.Add<CanvasGroup>();
    group.isInteractable = false;
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(slider.Value(), 10);
}

}  // namespace
}  // namespace engine
