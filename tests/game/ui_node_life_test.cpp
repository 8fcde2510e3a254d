// Guards when nodes show and hide, what they tell their subclasses, and which of their sequences end with it.
#include "engine/draw/SpriteRenderer.h"
#include "game/ui/node/Node.h"
#include "tests/engine/UiStage.h"

namespace Taplo {
namespace {

struct LoggingNode : Node {
    std::string log;
    void OnSetup() override { log += "setup "; }
    void OnShow() override { log += "show "; }
    void OnDispose() override { log += "dispose "; }
};

class NodeLife : public engine::UiStage {
protected:
    engine::SceneObject& object = MakeRect("object", {10, 20}, {100, 50});
};

TEST_F(NodeLife, AnElementHidesItselfUnlessItIsToShow) {
    auto& idle = object.Add<LoggingNode>();
    auto& automatic = MakeRect("other", {}, {}).Add<LoggingNode>();
    automatic.autocreate = true;
    Steps(0.02f);
    EXPECT_FALSE(idle.IsActiveSelf());
    EXPECT_EQ(idle.log, "setup ");
    EXPECT_TRUE(automatic.IsActiveSelf());
    EXPECT_EQ(automatic.log, "setup show ");
}

TEST_F(NodeLife, CreateAndDestroyCountOnce) {
    auto& node = object.Add<LoggingNode>();
    node.Create().Create();
    Steps(0.02f);
    EXPECT_EQ(node.log, "setup show ");
    node.Destroy();
    node.Destroy();
    EXPECT_FALSE(node.IsActiveSelf());
    node.Create();
    EXPECT_EQ(node.log, "setup show dispose show ");
}

TEST_F(NodeLife, SetupComesFirstEvenBelowSomethingHidden) {
    auto& page = MakeRect("page", {}, {});
    page.SetActive(false);
    auto& node = AddNode<LoggingNode>(MakeRect("child", {}, {}, &page));
    EXPECT_EQ(node.log, "setup show ");
    page.SetActive(true);
    Steps(0.02f);
    EXPECT_EQ(node.log, "setup show ");
    EXPECT_TRUE(node.Object().IsActive());
}

TEST_F(NodeLife, BindingShowsWhatTheTemplateDoesNotHide) {
    auto& visible = AddNode<Node>(object);
    auto& hiddenObject = MakeRect("hidden", {}, {});
    hiddenObject.SetActive(false);
    auto& hidden = AddNode<Node>(hiddenObject);
    Steps(0.02f);
    EXPECT_TRUE(visible.IsActiveSelf());
    EXPECT_FALSE(hidden.IsActiveSelf());
    EXPECT_EQ(&AddNode<Node>(object), &visible) << "bound twice";
}

TEST_F(NodeLife, AllWaysOfShowingAndHidingMeanTheSame) {
    const auto show = {+[](Node& node) { node.Create(); }, +[](Node& node) { node.SetActive(true); },
                       +[](Node& node) { node.Object().SetActive(true); }};
    const auto hide = {+[](Node& node) { node.Destroy(); }, +[](Node& node) { node.SetActive(false); },
                       +[](Node& node) { node.Object().SetActive(false); }};
    for (auto first : show)
        for (auto then : hide)
            for (auto last : show) {
                auto& hidden = MakeRect("hidden", {}, {});
                hidden.SetActive(false);
                auto& node = AddNode<Node>(hidden);
                for (auto [change, isShown] : {std::pair(first, true), {then, false}, {last, true}, {then, false}}) {
                    change(node);
                    Steps(0.02f);
                    ASSERT_EQ(node.IsActiveSelf(), isShown);
                }
            }
}

TEST_F(NodeLife, HidingStopsAllButThePressAnimation) {
    Node& node = AddNode<Node>(object);
    int ends = 0;
    node.DelayTime(1);
    node.CallFunc([&] { ++ends; });
    node.Sequence();
    node.ScaleTo(1, 2);
    node.SetId(Node::kPressAnimation);
    node.Sequence();
    node.SetActive(false);
    ASSERT_EQ(node.GetTweens().size(), 1u);
    Steps(1.1f);
    EXPECT_EQ(ends, 0);
    EXPECT_EQ(node.GetScaleX(), 2);

    node.SetActive(true);
    node.ScaleTo(1, 3);
    node.SetId(Node::kPressAnimation);
    engine::TweenNumber(0, 1, 1, [&](float) { ++ends; }).SetTarget(&node);
    node.Destroy();
    EXPECT_TRUE(node.GetTweens().empty());
    Steps(1.1f);
    EXPECT_EQ(ends, 0);
    EXPECT_EQ(node.GetScaleX(), 2);
}

TEST_F(NodeLife, PlacesByRectangleOrByLocalPosition) {
    Node& element = AddNode<Node>(object);
    object.SetLocalPosition({10, 20, 5});
    EXPECT_EQ(element.GetPosition(), engine::Vec3(10, 20, 0));
    EXPECT_EQ(element.GetZ(), 5);
    element.SetY(30);
    EXPECT_EQ(element.AnchoredPosition(), engine::Vec2(10, 30));

    Node& piece = AddNode<Node>(engine::SceneObject::Create("piece"));
    piece.SetPosition(1, 2, 3).SetPosition(engine::Vec2{4, 5});
    EXPECT_EQ(piece.GetPosition(), engine::Vec3(4, 5, 3));
    EXPECT_EQ(piece.SetPivot({0, 0}).Pivot(), engine::Vec2()) << "without a rectangle nothing happens";

    piece.SetRotation(10, 20, 30).SetRotationY(5);
    EXPECT_EQ(piece.GetRotation(), engine::Vec3(10, 5, 30));
    EXPECT_EQ(element.SetScale(2).SetActive(true).LocalScale(), engine::Vec3(2, 2, 2));
}

TEST_F(NodeLife, ColoursTheComponentsThatItHas) {
    auto& sprite = object.Add<engine::SpriteRenderer>();
    auto& image = object.Add<engine::Image>();
    Node& node = AddNode<Node>(object);
    node.SetAlpha(0.5f);
    EXPECT_EQ(sprite.color.a, 0.5f);
    EXPECT_EQ(image.color.a, 1);
    EXPECT_EQ(node.GetAlpha(), 0.5f);
    node.SetColor(1, 0, 0, 1).SetSize(30, 40).SetFill(0.25f);
    EXPECT_EQ(image.color, (engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(node.GetSize(), engine::Vec2(30, 40));
    EXPECT_EQ(object.Rect()->Size(), engine::Vec2(30, 40));
    EXPECT_EQ(node.GetFill(), 0.25f);

    Node& bare = AddNode<Node>(engine::SceneObject::Create("bare"));
    EXPECT_EQ(bare.SetAlpha(0.5f).GetAlpha(), 0);
    EXPECT_EQ(bare.GetColor(), (engine::Color{0, 0, 0, 1}));
}

}  // namespace
}  // namespace Taplo
