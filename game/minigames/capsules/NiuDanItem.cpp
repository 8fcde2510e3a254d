#include "game/minigames/capsules/NiuDanItem.h"

#include <utility>

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Image.h"

namespace Taplo {

static const auto type = engine::Describe<NiuDanItem>("NiuDanItem");

void NiuDanItem::Created() { _light = Object().Find("light"); }

void NiuDanItem::LateUpdate() { _light->SetLocalEuler(-Object().LocalEuler()); }

void NiuDanItem::SetIcon(engine::SpritePtr icon) { Get<engine::Image>()->SetSprite(std::move(icon)); }

bool NiuDanItem::Shows(const engine::SpritePtr& icon) const { return Get<engine::Image>()->sprite == icon; }

void NiuDanItem::FixedUpdate() {
    constexpr float kWeight = 150;
    if (Object().tag == kFallingTag) Get<engine::RigidBody>()->AddImpulse({0, -kWeight});
}

void NiuDanItem::Fall() {
    constexpr float kToMiddle = 2.5f;  // of the way in a second: the outlet lies there
    Object().SetAsFirstSibling();
    Get<engine::Collider>()->isTrigger = true;
    Get<engine::RigidBody>()->velocity = {-kToMiddle * Object().LocalPosition().x, 0};
}

}  // namespace Taplo
