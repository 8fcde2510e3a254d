#include "game/tilematch/UIFinish.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/tilematch/BoardManager.h"
#include "game/tilematch/TileMatchGameModel.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/Button.h"
#include "game/ui/widgets/UIAnimUtil.h"

namespace Taplo {

static const auto type = engine::Describe<UIFinish>("UIFinish").Is<PageBase>().Page();

void UIFinish::OnCreate() {
    PageBase::OnCreate();
    static constexpr Elements kElements{
        Element<&UIFinish::_root>("root_node"),
        Element<&UIFinish::_rewardNativeTxt>("root_node/panReward/rewardNative_txt"),
        Element<&UIFinish::_adClaimBtn, &UIFinish::OnBtnNext>("root_node/panReward/adClaim_btn"),
    };
    Bind(*this, kElements);
}

void UIFinish::OnStart() {
    PageBase::OnStart();
    _rewardNativeTxt->SetNumber(TileMatchGameModel::GetInstance().data->DueDiamonds);
    _root->Create();
    UIAnimUtil::FadeInScale(*_root, {0.5f, 0.5f}, 0.6f, 0, 1);
}

void UIFinish::OnBtnNext() {
    _adClaimBtn->DisableInteractions();
    TileMatchGameModel::GetInstance().PayDueDiamonds();
    UIAnimUtil::FadeOutScale(*_root, 0.3f, 0, [this] {
        BoardManager::instance->StartNewGame();
        Close();
    });
}

}  // namespace Taplo
