#include "game/minigames/capsules/NiuDanTrigger.h"

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/ComponentType.h"
#include "game/minigames/capsules/NiuDanItem.h"

namespace Taplo {

static const auto type = engine::Describe<NiuDanTrigger>("NiuDanTrigger");

void NiuDanTrigger::Created() { Get<engine::Collider>()->onEnter.push_back(engine::Bind<&NiuDanTrigger::Enter>(this)); }

void NiuDanTrigger::Enter(engine::RigidBody& body) {
    if (body.Object().tag != NiuDanItem::kFallingTag) return;
    body.Object().SetActive(false);
    _fallen.Set();
}

}  // namespace Taplo
