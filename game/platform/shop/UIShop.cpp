#include "game/platform/shop/UIShop.h"

#include <algorithm>

#include "engine/scene/ComponentType.h"
#include "game/data/BalanceText.h"
#include "game/platform/iap/PurchaseProductMgr.h"
#include "game/platform/shop/ShopItemCell.h"
#include "game/platform/shop/ShopMgr.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<UIShop>("UIShop").Is<PageBase>().Page();

void UIShop::OnCreate() {
    static constexpr Elements kElements{
        Element<&UIShop::_awning>("root_node/bg/awning_img"),
        Element<&UIShop::_cell>("root_node/bg/content_tr/cell"),
        Element<&UIShop::_closeBtn, &UIShop::Leave>("root_node/bg/close_btn"),
    };
    Bind(*this, kElements);
    FillShelves();
}

void UIShop::OnStart() {
    Appear();
    _awning->DelayTime(0.3f);
    for (const float height : {1.05f, 1.0f}) _awning->ScaleTo(0.15f, 1, height, 1).SetEase(engine::Ease::InOutSine);
    _awning->Sequence();
}

void UIShop::FillShelves() {
    for (auto& row : ShopMgr::GetInstance().Goods().EntryList()) PutOnShelf(row, &ShopItemCell::InitData);
    for (auto& row : PurchaseProductMgr::Instance().CfgList()) PutOnShelf(row, &ShopItemCell::InitProduct);
}

template <class Row>
void UIShop::PutOnShelf(const Row& row, void (ShopItemCell::*show)(const Row&)) {
    engine::SceneObject& object = _cell->Object().Copy();
    object.SetActive(true);
    auto& cell = *object.Get<ShopItemCell>();
    cell.pillOf = [this](RewardType currency) -> engine::SceneObject& { return PillOf(currency); };
    try {
        (cell.*show)(row);
    } catch (const std::exception& mistake) {
        engine::LogError("{}", mistake.what());
        object.DestroyNow();
    }
}

engine::SceneObject& UIShop::PillOf(RewardType currency) const {
    const auto balances = Object().GetAllBelow<BalanceText>();
    return *(*std::ranges::find(balances, currency, &BalanceText::currency))->Object().Parent();
}

}  // namespace Taplo
