#include "game/effects/EffFlyStarEntity.h"

#include "engine/anim/Particles.h"
#include "engine/scene/ComponentType.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

using engine::Ease;

static const auto type = engine::Describe<EffFlyStarEntity>("EffFlyStarEntity").Is<Node>();

void EffFlyStarEntity::OnSetup() {
    static constexpr Elements kElements{Element<&EffFlyStarEntity::_trail>("trail_ps")};
    Bind(*this, kElements);
}

void EffFlyStarEntity::Show(engine::Vec3 from, engine::Vec3 to, const std::function<void()>& callBack) {
    Create().SetScale(0).SetAlpha(1).Object().SetWorldPosition(from);
    _trail->Stop();

    DelayTime(0.8f);
    ScaleTo(0.6f, 0.6f).SetEase(Ease::OutSine);
    DelayTime(0.3f);
    ScaleTo(0.3f, 1).SetEase(Ease::OutSine);
    FadeTo(0.3f, 0).SetEase(Ease::InSine);
    if (callBack) CallFunc(callBack);
    CallFunc([this] { Destroy(); });
    Sequence();

    DelayTime(1.4f);
    CallFunc([this] { _trail->Play(); });
    MoveToWorld(0.6f, to.x, to.y).SetEase(Ease::OutSine);
    CallFunc([this] { _trail->Stop(); });
    Sequence();
}

}  // namespace Taplo
