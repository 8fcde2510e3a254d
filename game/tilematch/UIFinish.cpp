#include "game/tilematch/UIFinish.h"

#include "engine/anim/SkeletonView.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/tilematch/BoardManager.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<UIFinish>("UIFinish").Is<PageBase>().Page();

void UIFinish::OnCreate() {
    static constexpr Elements kElements{
        Element<&UIFinish::_starsSpine>("root_node/stars_spine"),
        Element<&UIFinish::_prize>("root_node/panReward/awardIcon_img"),
        Element<&UIFinish::_numTxt>("root_node/panReward/multiReward_node/reward_txt"),
        Element<&UIFinish::_claimBtn, &UIFinish::OnBtnClaim>("root_node/panReward/adClaim_btn"),
    };
    Bind(*this, kElements);
}

void UIFinish::OnStart() {
    RewardPage::OnStart();
    _starsSpine->SetAnimation(0, "show", false).AddAnimation(0, "idle", true);
}

void UIFinish::GoOn() { BoardManager::instance->StartNewGame(); }

}  // namespace Taplo
