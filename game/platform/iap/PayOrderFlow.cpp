#include "game/platform/iap/PayOrderFlow.h"

#include <cmath>

#include "game/data/PlayerPrefsData.h"
#include "game/framework/core/Dador.h"
#include "game/platform/Attribution.h"
#include "game/platform/SdkManager.h"
#include "game/platform/ads/AdController.h"

namespace Taplo {

static std::string MarkOf(const std::string& orderNo) { return "PaidOrder_" + orderNo; }

bool PayOrderFlow::IsOrderDealt(const std::string& orderNo) { return PrefsUtil::HasKey(MarkOf(orderNo)); }

bool PayOrderFlow::DealBuyProduct(const PurchaseCfgEntry& row, const std::string& orderNo) {
    if (IsOrderDealt(orderNo)) return false;
    PrefsUtil::SetInt(MarkOf(orderNo), 1);
    if (row.mPurchaseType == "Coin") {
        PlayerPrefsData::AddCoin(row.mReward);
    } else if (row.mPurchaseType == "Gift") {
        PlayerPrefsData::AddDiamond(row.mReward);
    } else {
        PrefsUtil::SetBool("RemoveAds", true);
        AdController::Instance().HideBanner();
    }
    return true;
}

void PayOrderFlow::ReportDelivery(const PurchaseCfgEntry& row, AnalyticsProps more) {
    const ProductPrice price = GetPrice(row);
    more.insert({{"iapcountryCode", std::string(RegionLocaleMgr::CountryCode())},
                 {"iaprevenue", std::round(double(price.amount) * 100) / 100},
                 {"IapId", std::int64_t(row.mId)},
                 {"iapCurrency", std::string(price.currency)}});
    SdkManager::TaEventLog(AnalyticsEvents::IapRevenue, more);
    if (auto* attribution = Attribution::Instance())
        attribution->TrackPurchase({price.amount, std::string(price.currency), row.mPurchaseType});
    Dador::OpenPageAndForget("Purchase/UIPurchaseSuc");
}

}  // namespace Taplo
