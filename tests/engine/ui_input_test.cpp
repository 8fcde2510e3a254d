// Guards the one road that every touch takes: what lies on top gets it, clicks and drags never mix, and nothing breaks
// when things disappear under a finger.
#include "engine/ui/UiButton.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/UiStage.h"

namespace engine {
namespace {

// Writes down what it is told.
class Listener : public Component {
public:
    Listener(std::string& log, std::string name, unsigned takes) : _log(log), _name(std::move(name)), _takes(takes) {}
    std::function<void()> onDown;
    bool isTouchable = true;

    unsigned Taking() const override { return _takes; }
    bool IsTouchable(const PointerEvent&) const override { return isTouchable; }
    void PointerDown(const PointerEvent&) override {
        Note("down");
        if (onDown) onDown();
    }
    void PointerUp(const PointerEvent&) override { Note("up"); }
    void PointerClick(const PointerEvent&) override { Note("click"); }
    void PointerEnter(const PointerEvent&) override { Note("enter"); }
    void PointerExit(const PointerEvent&) override { Note("exit"); }
    void DragBegin(const PointerEvent&) override { Note("begin"); }
    void Drag(const PointerEvent&) override { Note("drag"); }
    void DragEnd(const PointerEvent&) override { Note("end"); }
    void Selected(const PointerEvent&) override { Note("selected"); }
    void Deselected() override { Note("deselected"); }

private:
    void Note(const char* what) { _log += _name + "." + what + " "; }
    std::string& _log;
    std::string _name;
    unsigned _takes;
};

constexpr unsigned kButton = TakesPress | TakesClick;

class InputTest : public UiStage {
protected:
    Listener& Listen(const char* name, Vec2 position, unsigned takes, SceneObject* parent = nullptr, Vec2 size = {100, 100}) {
        return MakeTouchable(name, position, size, parent).Add<Listener>(log, name, takes);
    }
    std::string Taken() { return std::exchange(log, {}); }
    std::string log;
};

TEST_F(InputTest, ATapReachesTheTopmostAndClimbsToTheFirstThatTakesIt) {
    auto& panel = Listen("panel", {0, 0}, kButton, nullptr, {400, 400});
    MakeTouchable("picture", {0, 0}, {50, 50}, &panel.Object());
    auto& cover = Listen("cover", {100, 0}, TakesNothing);

    input.Tap(Pixel(0, 0));
    EXPECT_EQ(Taken(), "panel.down panel.up panel.click ");
    input.Tap(Pixel(100, 0));
    EXPECT_EQ(Taken(), "") << "the cover takes nothing, but it lies in the way";
    cover.isTouchable = false;
    input.Tap(Pixel(100, 0));
    EXPECT_EQ(Taken(), "panel.down panel.up panel.click ");
    input.Tap(Pixel(500, 0));
    EXPECT_EQ(Taken(), "");
}

TEST_F(InputTest, AClickNeedsPressAndReleaseOnTheSameThing) {
    Listen("a", {0, 0}, kButton);
    Listen("b", {200, 0}, kButton);

    input.Press(Pixel(0, 0));
    input.Move(Pixel(200, 0));
    input.Release(Pixel(200, 0));
    EXPECT_EQ(Taken(), "a.down a.up ");

    input.Press(Pixel(0, 0));
    input.Move(Pixel(300, 0));
    input.Move(Pixel(40, 40));
    input.Release(Pixel(40, 40));
    EXPECT_EQ(Taken(), "a.down a.up a.click ") << "without anything to drag, a finger may wander and come back";

    input.Press(Pixel(0, 0));
    input.Cancel();
    EXPECT_EQ(Taken(), "a.down a.up ");
}

TEST_F(InputTest, ADragStartsBeyondTheThresholdAndTakesThePressAway) {
    auto& list = Listen("list", {0, 0}, TakesDrag, nullptr, {400, 400});
    Listen("button", {0, 0}, kButton, &list.Object());

    input.Press(Pixel(0, 0));
    input.Move(Pixel(0, 14));
    input.Release(Pixel(0, 14));
    EXPECT_EQ(Taken(), "button.down button.up button.click ");

    input.Press(Pixel(0, 0));
    input.Move(Pixel(0, 10));
    input.Move(Pixel(0, 20));
    input.Move(Pixel(0, 5));
    input.Release(Pixel(0, 5));
    EXPECT_EQ(Taken(), "button.down button.up list.begin list.drag list.drag list.end ");

    input.Scroll(Pixel(0, 0), {0, 30});
    EXPECT_EQ(Taken(), "list.begin list.drag list.end ");
}

TEST_F(InputTest, FingersDoNotDisturbEachOther) {
    Listen("a", {-200, 0}, kButton);
    Listen("b", {200, 0}, kButton);
    input.Press(Pixel(-200, 0), 7);
    input.Press(Pixel(200, 0), 9);
    input.Release(Pixel(-200, 0), 7);
    input.Release(Pixel(200, 0), 9);
    EXPECT_EQ(Taken(), "a.down b.down a.up a.click b.up b.click ");
}

TEST_F(InputTest, WhatDisappearsUnderTheFingerIsLeftInPeace) {
    auto& gone = Listen("gone", {0, 0}, kButton | TakesHover | TakesDrag);
    input.Press(Pixel(0, 0));
    gone.Object().Destroy();
    loop.Step(0.01f);
    Taken();
    input.Move(Pixel(100, 0));
    input.Release(Pixel(100, 0));
    EXPECT_EQ(Taken(), "");

    auto& hidden = Listen("hidden", {0, 0}, kButton);
    hidden.onDown = [&] { hidden.Object().SetActive(false); };
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(Taken(), "hidden.down hidden.up ") << "what has begun also ends";
}

TEST_F(InputTest, AHandlerThatFailsIsLoggedAndTheNextTapWorks) {
    LogWatch watch;
    auto& button = Listen("button", {0, 0}, kButton);
    button.onDown = [] { throw std::runtime_error("oh"); };
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(Taken(), "button.down button.up button.click ");
    EXPECT_EQ(watch.Count("oh"), 1);

    input.onKey.push_back([](Key, char) -> bool { throw std::runtime_error("no way back"); });
    input.onText = [](std::string_view) { throw std::runtime_error("no letters"); };
    input.Press(Key::Back);
    input.Type("a");
    EXPECT_EQ(watch.Count("no way back"), 1);
    EXPECT_EQ(watch.Count("no letters"), 1);
}

TEST_F(InputTest, HoveringIncludesParents) {
    auto& outer = Listen("outer", {0, 0}, TakesHover, nullptr, {400, 400});
    Listen("inner", {0, 0}, TakesHover, &outer.Object());
    input.Move(Pixel(150, 0));
    input.Move(Pixel(0, 0));
    input.Move(Pixel(150, 0));
    input.Move(Pixel(500, 0));
    EXPECT_EQ(Taken(), "outer.enter inner.enter inner.exit outer.exit ");
}

TEST_F(InputTest, ATapElsewhereEndsTheSelection) {
    Listen("field", {0, 0}, TakesSelect);
    input.Tap(Pixel(0, 0));
    input.Tap(Pixel(0, 0));
    input.Tap(Pixel(300, 0));
    EXPECT_EQ(Taken(), "field.selected field.deselected ");
}

TEST_F(InputTest, KeysGoToTheNewestListenerFirst) {
    std::string asked;
    input.onKey.push_back([&](Key key, char) { return asked += "game ", key == Key::Back; });
    input.onKey.push_back([&](Key key, char) { return asked += "page ", key == Key::Enter; });
    input.Press(Key::Enter);
    input.Press(Key::Back);
    EXPECT_EQ(asked, "page page game ");
}

TEST_F(InputTest, LockedInputEndsWhatWasUnderWayWithoutAClick) {
    Listen("button", {0, 0}, kButton);
    input.Press(Pixel(0, 0));
    input.isLocked = true;
    input.Release(Pixel(0, 0));
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(Taken(), "button.down button.up ");
}

TEST_F(InputTest, TapObjectTapsAsAPlayerWould) {
    auto& button = Listen("button", {100, 300}, kButton);
    EXPECT_TRUE(input.TapObject(button.Object()));
    EXPECT_EQ(Taken(), "button.down button.up button.click ");
    auto& cover = MakeTouchable("cover", {100, 300}, {400, 400});
    EXPECT_FALSE(input.TapObject(button.Object()));
    cover.SetActive(false);
    button.Object().SetActive(false);
    EXPECT_FALSE(input.TapObject(button.Object()));
    EXPECT_EQ(Taken(), "");
}

TEST_F(InputTest, AButtonThatIsOffShowsItAndIgnoresTaps) {
    auto& object = MakeRect("button", {0, 0}, {100, 100});
    auto& picture = object.Add<Image>();
    auto& group = object.Add<CanvasGroup>();
    auto& button = object.Add<UiButton>();
    int clicks = 0;
    button.onClick.push_back([&] { ++clicks; });

    input.Tap(Pixel(0, 0));
    group.isInteractable = false;
    loop.Step(0.01f);
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(clicks, 1);
    ASSERT_TRUE(picture.material);
    EXPECT_EQ(picture.material->color, button.disabledTint);

    group.isInteractable = true;
    loop.Step(0.01f);
    EXPECT_FALSE(picture.material);
}

}  // namespace
}  // namespace engine
