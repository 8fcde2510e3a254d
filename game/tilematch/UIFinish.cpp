#include "game/tilematch/UIFinish.h"

#include <cmath>

#include "engine/anim/SkeletonView.h"
#include "engine/scene/ComponentType.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/effects/UIParticleMove.h"
#include "game/tilematch/BoardManager.h"
#include "game/tilematch/TileMatchGameModel.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/Button.h"

namespace Taplo {

static const auto type = engine::Describe<UIFinish>("UIFinish").Is<PageBase>().Page();

void UIFinish::OnCreate() {
    static constexpr Elements kElements{
        Element<&UIFinish::_starsSpine>("root_node/stars_spine"),
        Element<&UIFinish::_rewardTxt>("root_node/panReward/multiReward_node/reward_txt"),
        Element<&UIFinish::_adClaimBtn, &UIFinish::OnBtnNext>("root_node/panReward/adClaim_btn"),
    };
    Bind(*this, kElements);
}

void UIFinish::OnStart() {
    const auto show = [label = _rewardTxt](double diamonds) { label->SetNumber(std::lround(diamonds), true, "+"); };
    show(0);
    engine::TweenNumber(0, TileMatchGameModel::GetInstance().data->PrizeAmount, 0.9f, show)
        .SetTarget(_rewardTxt.Get())
        .SetDelay(0.35f);
    _starsSpine->SetAnimation(0, "show", false).AddAnimation(0, "idle", true);
    AppearInParts();
}

void UIFinish::OnBtnNext() {
    const engine::Vec3 prize = _rewardTxt->Object().WorldPosition();
    TileMatchGameModel::GetInstance().data->PayPrize(UIParticleMove::IconFly(ItemType::Diamond, 10, prize, prize));
    LeaveAnd([] { BoardManager::instance->StartNewGame(); });
}

}  // namespace Taplo
