// Guards where things stand: under turned, scaled and mirrored parents, and rectangles on their anchors.
#include <gtest/gtest.h>

#include "engine/scene/RectLayout.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

void ExpectNear(Vec2 is, Vec2 should, const char* what = "", float within = 0.01f) {
    EXPECT_NEAR(is.x, should.x, within) << what;
    EXPECT_NEAR(is.y, should.y, within) << what;
}

struct Place {
    const char* name;
    Vec3 position, euler;
    Vec2 scale;
};

SceneObject& Make(const Place& place, SceneObject* parent = nullptr) {
    SceneObject& object = SceneObject::Create(place.name, parent);
    object.SetLocalPosition(place.position);
    object.SetLocalEuler(place.euler);
    object.SetLocalScale({place.scale.x, place.scale.y, 1});
    return object;
}

RectLayout& MakeRect(SceneObject* parent, Vec2 size) {
    RectLayout& rect = SceneObject::Create("rect", parent).Add<RectLayout>();
    rect.SetSizeDelta(size);
    return rect;
}

class ScenePlacement : public testing::Test {
    Scene scene;
};

}  // namespace

TEST_F(ScenePlacement, FollowsItsParents) {
    SceneObject& far = Make({"far", {100, 0, 5}, {0, 0, 90}, {2, 2}});
    SceneObject& middle = Make({"middle", {10, 0, 1}, {}, {1, 1}}, &far);
    SceneObject& near = Make({"near", {0, 5, 1}, {0, 0, -90}, {1, 1}}, &middle);
    ExpectNear(near.WorldPosition().XY(), {90, 20});
    EXPECT_EQ(near.WorldPosition().z, 7);
    EXPECT_NEAR(near.WorldEuler().z, 0, 0.01f);

    far.SetLocalPosition({0, 0});
    ExpectNear(near.WorldPosition().XY(), {-10, 20}, "after a parent's move");
    near.SetWorldPosition({1, 2, 3});
    ExpectNear(near.WorldPosition().XY(), {1, 2});
    EXPECT_EQ(near.WorldPosition().z, 3);
    near.SetWorldEuler({0, 0, 30});
    EXPECT_NEAR(near.LocalEuler().z, -60, 0.01f);
}

TEST_F(ScenePlacement, NewParentsDoNotChangeThePicture) {
    const Place parents[] = {
        {"plain", {10, 20}, {}, {1, 1}},
        {"turned", {-30, 5}, {0, 0, 130}, {2, 2}},
        {"mirrored", {3, 4}, {0, 0, 20}, {-1, 1}},
        {"flipped card", {7, 0}, {0, 180, 0}, {1, 1}},
        {"upright stretch", {1, 1}, {}, {2, 0.5f}},
    };
    for (auto& from : parents) {
        for (auto& to : parents) {
            SceneObject& first = Make(from);
            SceneObject& child = Make({"child", {5, 6}, {0, 0, 90}, {3, 2}}, &first);
            const Placement before = child.World();
            child.SetParent(&Make(to));
            const Placement after = child.World();
            if (&from != &parents[4] && &to == &parents[4]) continue;  // a skewed picture cannot be kept in general
            const std::string what = std::string(from.name) + " to " + to.name;
            ExpectNear(after.Position(), before.Position(), what.c_str());
            ExpectNear({after.a, after.b}, {before.a, before.b}, what.c_str());
            ExpectNear({after.c, after.d}, {before.c, before.d}, what.c_str());
        }
    }
}

TEST_F(ScenePlacement, KeepsLocalPlaceOrWorldPlaceAsAsked) {
    SceneObject& turned = Make({"turned", {50, 0}, {0, 0, 45}, {2, 2}});
    SceneObject& child = Make({"child", {5, 0}, {0, 0, 720}, {1, 1}});
    child.SetParent(&turned, false);
    EXPECT_EQ(child.LocalPosition(), Vec3(5, 0));
    EXPECT_EQ(child.LocalEuler().z, 720);
    const Vec3 world = child.WorldPosition();
    child.SetParent(nullptr);
    ExpectNear(child.WorldPosition().XY(), world.XY());
    EXPECT_NEAR(child.LocalEuler().z, 765, 0.01f) << "full circles stay";
    EXPECT_NEAR(child.LocalScale().x, 2, 0.001f);
}

TEST_F(ScenePlacement, ReparentingIntoAClosedPopupKeepsTheSize) {
    SceneObject& popup = Make({"popup", {}, {}, {0, 0}});
    SceneObject& child = Make({"child", {5, 0}, {0, 0, 10}, {3, 3}});
    child.SetParent(&popup);
    EXPECT_EQ(child.LocalScale().x, 3);
    EXPECT_EQ(child.LocalEuler().z, 10);
}

TEST_F(ScenePlacement, RefusesToBecomeItsOwnParent) {
    SceneObject& a = SceneObject::Create("a");
    SceneObject& b = SceneObject::Create("b", &a);
    a.SetParent(&b);
    EXPECT_TRUE(b.IsBelow(a));
    EXPECT_FALSE(a.IsBelow(b));
}

TEST_F(ScenePlacement, RectanglesHangOnTheirAnchors) {
    RectLayout& panel = MakeRect(nullptr, {200, 100});
    panel.SetPivot({0, 0});
    panel.SetAnchoredPosition({10, 10});
    RectLayout& child = MakeRect(&panel.Object(), {20, 10});
    ExpectNear(child.Object().WorldPosition().XY(), {110, 60}, "the parent's middle");

    child.SetAnchorMin({1, 1});
    child.SetAnchorMax({1, 1});
    child.SetPivot({1, 1});
    child.SetAnchoredPosition({-5, -5});
    ExpectNear(child.WorldCorners()[2], {205, 105}, "top right corner");
    panel.SetSize({300, 100});
    ExpectNear(child.WorldCorners()[2], {305, 105}, "after a resize");
    EXPECT_TRUE(child.ContainsWorld({290, 100}));
    EXPECT_FALSE(child.ContainsWorld({270, 100}));
}

TEST_F(ScenePlacement, RectanglesStretchBetweenTheirAnchors) {
    RectLayout& panel = MakeRect(nullptr, {200, 100});
    RectLayout& child = MakeRect(&panel.Object(), {0, 0});
    child.SetAnchorMin({0, 0});
    child.SetAnchorMax({1, 1});
    child.SetPivot({0.2f, 0.7f});
    child.SetOffsetMin({10, 20});
    child.SetOffsetMax({-30, -5});
    EXPECT_EQ(child.Size(), Vec2(160, 75));
    ExpectNear(child.WorldCorners()[0], {-90, -30});
    ExpectNear(child.WorldCorners()[2], {70, 45});
    panel.SetSizeDelta({400, 100});
    EXPECT_EQ(child.Size(), Vec2(360, 75));
    child.SetSize({100, 50});
    EXPECT_EQ(child.Size(), Vec2(100, 50));
    ExpectNear(child.OffsetMax() - child.OffsetMin(), {-300, -50});

    child.Object().SetParent(nullptr);
    EXPECT_EQ(child.Size(), Vec2(100, 50)) << "a stretched element keeps its size where nothing stretches it";
}

TEST_F(ScenePlacement, ARectangleAddedLaterStaysInPlace) {
    SceneObject& object = Make({"object", {7, 8}, {}, {1, 1}}, &MakeRect(nullptr, {100, 100}).Object());
    RectLayout& rect = object.Add<RectLayout>();
    EXPECT_EQ(object.LocalPosition(), Vec3(7, 8));
    rect.SetAnchoredPosition({1, 2});
    rect.Remove();
    The<Scene>().DestroyDoomed();
    EXPECT_EQ(object.Rect(), nullptr);
    EXPECT_EQ(object.LocalPosition(), Vec3(1, 2));
}

TEST_F(ScenePlacement, SiblingsAndPaths) {
    SceneObject& top = SceneObject::Create("top");
    for (auto* name : {"a", "b", "c", "d"}) SceneObject::Create(name, &top);
    const auto order = [&] {
        std::string names;
        for (auto* child : top.Children()) names += child->Name();
        return names;
    };
    top.Find("d")->SetSiblingIndex(1);
    EXPECT_EQ(order(), "adbc");
    top.Find("a")->SetAsLastSibling();
    EXPECT_EQ(order(), "dbca");
    top.Find("c")->SetSiblingIndex(99);
    EXPECT_EQ(order(), "dbac");
    SceneObject::Create("leaf", top.Find("b"));
    EXPECT_EQ(top.Find("b/leaf")->Path(), "top/b/leaf");
    EXPECT_EQ(top.Find("b/leaf/../../a"), top.Find("a"));
    EXPECT_EQ(top.Find("b/none/leaf"), nullptr);
    top.Find("b")->Destroy();
    EXPECT_EQ(top.Find("b"), nullptr);
}
