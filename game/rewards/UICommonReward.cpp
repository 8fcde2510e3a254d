#include "game/rewards/UICommonReward.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<UICommonReward>("UICommonReward").Is<PageBase>().Page();

void UICommonReward::OnCreate() {
    static constexpr Elements kElements{
        Element<&UICommonReward::_prize>("root_node/award_node/icon_img"),
        Element<&UICommonReward::_numTxt>("root_node/award_node/num_txt"),
        Element<&UICommonReward::_floatDiamondPs>("root_node/e_piao_meijin_ps"),
        Element<&UICommonReward::_burstDiamondPs>("root_node/e_bao_meijin_ps"),
        Element<&UICommonReward::_claimBtn, &UICommonReward::OnBtnClaim>("root_node/claim_btn"),
    };
    Bind(*this, kElements);
}

}  // namespace Taplo
