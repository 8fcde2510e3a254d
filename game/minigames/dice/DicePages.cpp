#include "game/minigames/dice/DicePages.h"

#include "engine/anim/SkeletonView.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/Button.h"

namespace Taplo {

static const auto diceType = engine::Describe<UIDice>("UIDice").Is<PageBase>().Page();
static const auto diceBuyType = engine::Describe<UIDiceBuy>("UIDiceBuy").Is<PageBase>().Page();
static const auto buyTicketsType = engine::Describe<UIBuyTickets>("UIBuyTickets").Is<PageBase>().Page();

void UIDice::BindCom() {
    static constexpr Elements kElements{
        Element<&UIDice::_rootNode>("root_node"),
        Element<&UIDice::_coinBtn>("root_node/top/coin_btn"),
        Element<&UIDice::_coinImg>("root_node/top/coin_btn/coin_img"),
        Element<&UIDice::_coinTxt>("root_node/top/coin_btn/coin_txt"),
        Element<&UIDice::_panDiamondBtn>("root_node/top/panDiamond_btn"),
        Element<&UIDice::_diamondImg>("root_node/top/panDiamond_btn/diamond_img"),
        Element<&UIDice::_diamondTxt>("root_node/top/panDiamond_btn/diamond_txt"),
        Element<&UIDice::_pointBtn>("root_node/top/point_btn"),
        Element<&UIDice::_pointImg>("root_node/top/point_btn/point_img"),
        Element<&UIDice::_pointTxt>("root_node/top/point_btn/point_txt"),
        Element<&UIDice::_backBtn>("root_node/top/back_btn"),
        Element<&UIDice::_diceGameTr>("root_node/diceGame_tr"),
        Element<&UIDice::_diceBtn>("root_node/dice_btn"),
        Element<&UIDice::_diceNumTxt>("root_node/dice_btn/diceNum_txt"),
        Element<&UIDice::_progressCdBgNode>("root_node/progressCdBg_node"),
        Element<&UIDice::_progressCdImg>("root_node/progressCdBg_node/progressCd_img"),
        Element<&UIDice::_progressCdTxt>("root_node/progressCdBg_node/progressCd_txt"),
        Element<&UIDice::_finishBgNode>("root_node/finishBg_node"),
        Element<&UIDice::_finishNode>("root_node/finish_node"),
    };
    Bind(*this, kElements);
}

void UIDiceBuy::BindCom() {
    static constexpr Elements kElements{
        Element<&UIDiceBuy::_rootNode>("root_node"),           Element<&UIDiceBuy::_iconImg>("root_node/icon_img"),
        Element<&UIDiceBuy::_claimBtn>("root_node/claim_btn"), Element<&UIDiceBuy::_nothankBtn>("root_node/nothank_btn"),
        Element<&UIDiceBuy::_closeBtn>("root_node/close_btn"),
    };
    Bind(*this, kElements);
}

void UIBuyTickets::BindCom() {
    static constexpr Elements kElements{
        Element<&UIBuyTickets::_rootNode>("root_node"),
        Element<&UIBuyTickets::_titleNode>("root_node/title_node"),
        Element<&UIBuyTickets::_closeBtn>("root_node/close_btn"),
        Element<&UIBuyTickets::_awardNode>("root_node/award_node"),
        Element<&UIBuyTickets::_lightSpine>("root_node/award_node/light_spine"),
        Element<&UIBuyTickets::_iconImg>("root_node/award_node/icon_img"),
        Element<&UIBuyTickets::_numTxt>("root_node/award_node/num_txt"),
        Element<&UIBuyTickets::_adBtn>("root_node/ad_btn"),
        Element<&UIBuyTickets::_freeBtn>("root_node/free_btn"),
        Element<&UIBuyTickets::_nothanksBtn>("root_node/nothanks_btn"),
    };
    Bind(*this, kElements);
}

}  // namespace Taplo
