#include "game/platform/shop/ProductView.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/data/LocalizationText.h"
#include "game/platform/shop/ShopMgr.h"

namespace Taplo {

void ProductView::Show(const PurchaseCfgEntry& row, engine::Image& icon, engine::Label& text) {
    constexpr int kMany = 400'000;
    if (row.mPurchaseType == "RemoveAds") {
        icon.SetSprite(ShopMgr::GetSprite("icon_removeads"));
        return LocalizationText::Show(text, "No ads except for rewards");
    }
    const std::string currency = row.mPurchaseType == "Coin" ? "shop_coins" : "shop_diamonds";
    icon.SetSprite(ShopMgr::GetSprite(row.mReward < kMany ? currency + "_few" : currency));
    text.SetNumber(row.mReward, "+");
}

}  // namespace Taplo
