// Guards the helpers for scene objects: searches by name, directions, bodies, the grey look.
#include <limits>

#include "engine/physics/RigidBody.h"
#include "game/framework/util/SceneLook.h"
#include "game/toolbox/util/SceneBody.h"
#include "game/toolbox/util/SceneMath.h"
#include "game/toolbox/util/SceneSearch.h"
#include "tests/engine/UiStage.h"

namespace Taplo {
namespace {

using engine::SceneObject;
using engine::Vec3;

class SceneUtils : public engine::UiStage {
protected:
    static std::string Names(const std::vector<SceneObject*>& objects) {
        std::string names;
        for (auto* object : objects) names += object->Name() + " ";
        return names;
    }
    SceneObject& root = SceneObject::Create("root");
};

TEST_F(SceneUtils, FindsObjectsByName) {
    auto& list = SceneObject::Create("list", &root);
    auto& first = SceneObject::Create("item_1", &list);
    SceneObject::Create("item_1a", &first);
    SceneObject::Create("Item_2", &list);
    SceneObject::Create("item_3", &list).SetActive(false);
    auto& panel = SceneObject::Create("panel", &root);

    EXPECT_EQ(TransformSearch::FindByName(root, "Panel"), &panel);
    EXPECT_EQ(TransformFind::FindExact(root, "Panel"), nullptr);
    EXPECT_EQ(TransformFind::FindExact(root, "panel"), &panel);
    EXPECT_EQ(TransformFind::FindExact(root, "root"), &root);
    EXPECT_EQ(TransformSearch::FindByName(root, "pan"), nullptr);
    EXPECT_EQ(TransformSearch::FindByPrefix(root, "ITEM"), &first);
    EXPECT_EQ(Names(TransformSearch::FindAllByPrefix(root, "item")), "item_1 Item_2 item_3 ");
    EXPECT_EQ(Names(TransformSearch::SiblingsByPrefix(root, "item", false)), "item_1 item_3 ");
    EXPECT_EQ(Names(TransformSearch::SiblingsByPrefix(root, "item", true)), "item_1 ");
    EXPECT_TRUE(TransformSearch::SiblingsByPrefix(root, "nothing", false).empty());
    EXPECT_EQ(TransformSearch::CountChildren(list, true), 3);
    EXPECT_EQ(TransformSearch::CountChildren(list, false), 2);

    auto& body = panel.Add<engine::RigidBody>();
    EXPECT_EQ(TransformSearch::ChildComponents<engine::RigidBody>(root), std::vector{&body});
}

TEST_F(SceneUtils, PointsAndTurns) {
    const std::pair<Vec3, float> cases[] = {{{0, 5}, 0}, {{5, 0}, -90}, {{-5, 0}, 90}, {{3, 3}, -45}, {{1e-3f, -5}, -180}};
    for (auto [target, angle] : cases) {
        TransformTurn::PointAt2D(root, target, Space::World);
        EXPECT_NEAR(root.LocalEuler().z, angle, 0.1f);
    }

    root.SetLocalEuler({});
    loop.Step(0.1f);
    TransformTurn::RotateTowards(root, {}, 5);
    EXPECT_EQ(root.LocalEuler(), Vec3());
    TransformTurn::RotateTowards(root, {1, 0, 0}, 5);  // half way from looking along z
    EXPECT_NEAR(root.LocalEuler().y, 45, 0.1f);
    TransformTurn::RotateTowards(root, {1, 0, 0}, 50);
    EXPECT_NEAR(root.LocalEuler().y, 90, 0.1f) << "never beyond it";
}

TEST_F(SceneUtils, ProjectsVectors) {
    EXPECT_EQ(VectorProject::Project({3, 4}, {10, 0}), Vec3(3, 0));
    EXPECT_EQ(VectorProject::Project({3, 4}, {1, 0}, true), Vec3(3, 0));
    EXPECT_EQ(VectorProject::ProjectToLine({3, 4}, {0, 1}, {0, 2}), Vec3(0, 4));
    const float infinity = std::numeric_limits<float>::infinity();
    EXPECT_TRUE(VectorProject::IsFinite({1, 2, 3}));
    EXPECT_FALSE(VectorProject::IsFinite({1, 2, std::nanf("")}));
    EXPECT_FALSE(VectorCheck::IsFinite({1, 2, 3, infinity}));
}

TEST_F(SceneUtils, LayersAndMaterials) {
    auto& child = SceneObject::Create("child", &root);
    LayerUtil::SetLayerRecursive(root, 5);
    EXPECT_EQ(child.layer, 5);

    engine::Material material;
    MaterialColor::SetColor(material, {0.5f, 0.25f, 0, 0.1f});
    EXPECT_EQ(material.color, (engine::Color{0.5f, 0.25f, 0, 1}));

    auto& image = root.Add<engine::Image>();
    GrayMaterial::SetGray(image);
    EXPECT_TRUE(image.material && image.material->isGray);
    GrayMaterial::SetMaterial(image, nullptr);
    EXPECT_FALSE(image.material);
}

TEST_F(SceneUtils, BodiesOfNodes) {
    auto& body = root.Add<engine::RigidBody>();
    Node& node = AddNode<Node>(root);
    RigidbodyExt::SetVelocity(node, 1, 2, 3);
    RigidbodyExt::SetVelocityX(node, 5);
    EXPECT_EQ(RigidbodyExt::GetVelocity(node), Vec3(5, 2, 3));
    EXPECT_TRUE(RigidbodyExt::UsesGravity(node));
    RigidbodyExt::StopPhysics(node);
    EXPECT_TRUE(body.isKinematic);

    Node& bare = AddNode<Node>(SceneObject::Create("bare"));
    RigidbodyExt::SetVelocity(bare, 1, 2);
    EXPECT_EQ(RigidbodyExt::GetVelocity(bare), Vec3());
}

}  // namespace
}  // namespace Taplo
