// Guards the small widgets: texts with markers, and who gets a tap.
#include <stdexcept>

#include "engine/ui/Label.h"
#include "engine/ui/UiButton.h"
#include "game/toolbox/ui/Empty4Raycast.h"
#include "game/toolbox/ui/EventPenetrate.h"
#include "game/toolbox/ui/ItemBase.h"
#include "game/toolbox/ui/Text.h"
#include "tests/engine/UiStage.h"

namespace Taplo {
namespace {

class Widgets : public engine::UiStage {};

TEST_F(Widgets, TextFillsItsMarkers) {
    auto& object = MakeRect("text", {}, {});
    auto& label = object.Add<engine::Label>();
    Text& text = AddNode<Text>(object);

    struct Case {
        const char* form;
        std::vector<std::string> values;
        const char* shown;
    };
    const Case cases[] = {
        {"^1/^2", {"3", "10"}, "3/10"},
        {"^1/^2", {"3"}, "3/^2"},
        {"^2^1^2", {"a", "b"}, "bab"},
        {"^1 ^10", {"a", "b", "c", "d", "e", "f", "g", "h", "i", "j"}, "a j"},
    };
    for (const auto& c : cases) {
        text.SetText(c.form);
        EXPECT_EQ(label.Text(), c.form);
        text.SetData(c.values);
        EXPECT_EQ(label.Text(), c.shown);
    }
    text.SetText("^1/^2");
    text.SetData({3, 10});
    text.SetData({4, 10});
    EXPECT_EQ(label.Text(), "4/10");

    AddNode<Text>(MakeRect("no label", {}, {})).SetValue("nobody sees it");
}

TEST_F(Widgets, TheDimmerLetsTapsThroughToItsTarget) {
    int taps = 0;
    auto& control = MakeRect("control", {0, 0}, {100, 100});
    auto& picture = control.Add<engine::Image>();
    control.Add<engine::UiButton>().onClick.push_back([&] { ++taps; });
    auto& other = MakeRect("other", {200, 0}, {100, 100});
    other.Add<engine::Image>();
    other.Add<engine::UiButton>().onClick.push_back([&] { ++taps; });
    auto& dimmer = MakeRect("dimmer", {0, 0}, {1080, 1920});
    dimmer.Add<Empty4Raycast>();
    auto& filter = dimmer.Add<EventPenetrate>();

    input.Tap(Pixel(0, 0));
    EXPECT_EQ(taps, 0) << "without a target it catches everything";
    filter.SetImg(picture);
    input.Tap(Pixel(200, 0));
    EXPECT_EQ(taps, 0);
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(taps, 1);
}

TEST_F(Widgets, ItemsHearTheirTaps) {
    struct Item : ItemBase {
        int taps = 0;
        void OnPointerClick(const engine::PointerEvent&) override { ++taps; }
    };
    Item& item = AddNode<Item>(MakeTouchable("item", {0, 0}, {100, 100}));
    input.Tap(Pixel(0, 0));
    item.Object().Add<engine::CanvasGroup>().isAnswering = false;
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(item.taps, 1);
    EXPECT_THROW(static_cast<void>(item.CompareTo(item)), std::logic_error);
}

}  // namespace
}  // namespace Taplo
