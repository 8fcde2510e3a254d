#include "game/minigames/GameTitle.h"

#include "engine/scene/ComponentType.h"
#include "engine/tween/Tween.h"

namespace Taplo {

static const auto type = engine::Describe<GameTitle>("GameTitle");

void GameTitle::Turn() {
    constexpr float kHalf = 0.12f;
    const engine::Vec3 kEdge{1, 0, 1};
    engine::SceneObject &name = *Object().Find("title_img"), &won = *Object().Find("won_img");
    won.SetLocalScale(kEdge);
    engine::Sequence turn;
    turn.SetTarget(this);
    turn.Append(TweenScale(name, kEdge, kHalf).SetEase(engine::Ease::InSine));
    turn.AppendCall([&won] { won.SetActive(true); });
    turn.Append(TweenScale(won, {1, 1, 1}, 2 * kHalf).SetEase(engine::Ease::OutBack));
}

}  // namespace Taplo
