// Hands over what was paid for with real money, once for each order. An order is a web order or a purchase of the store.
//
//     if (PayOrderFlow::DealBuyProduct(row, orderNo)) PayOrderFlow::ReportDelivery(row);
//     if (!PrefsUtil::Save()) return;  // nobody may hear that the order is finished before this
#pragma once

#include <string>

#include "game/data/ProductPrice.h"
#include "game/platform/TaAnalytics.h"

namespace Taplo {

class PayOrderFlow {
public:
    // What the player pays, in the money of his country.
    static ProductPrice GetPrice(const PurchaseCfgEntry& row) { return ProductPrice::Of(row); }

    // The product and the mark of its delivery reach the disk together. False when the order was delivered before.
    static bool DealBuyProduct(const PurchaseCfgEntry& row, const std::string& orderNo);
    static bool IsOrderDealt(const std::string& orderNo);
    // Counts what a delivery has brought, with a few values more, and tells the player that it is there.
    static void ReportDelivery(const PurchaseCfgEntry& row, AnalyticsProps more = {});
};

}  // namespace Taplo
