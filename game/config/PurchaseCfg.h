// The products that are sold for real money, by the store or by the payment server. Each region has a price and an id of the
// product at the payment server; regions without columns of their own pay in US dollars.
#pragma once

#include "game/config/Cfg.h"

namespace Taplo {

struct PurchaseCfgEntry : EERowData {
    using EERowData::EERowData;
    int mId = Column("mId");
    std::string mPurchaseType = Column("mPurchaseType");  // what is delivered: RemoveAds, Coin or Gift (diamonds)
    float mPrice = Column("mPrice");
    int mUsdProductId = Column("mUsdProductId");
    int mReward = Column("mReward");                                // the amount of coins or diamonds
    std::string mPurchaseId = Column("mPurchaseId");                // the product's id in the store
    std::string mGoogleProductType = Column("mGoogleProductType");  // Consumable, NonConsumable or Subscription
    float mBrPrice = Column("mBrPrice");
    int mProductId = Column("mProductId");  // in Brazil
    float mRuPrice = Column("mRuPrice");
    int mRudProductId = Column("mRudProductId");
    float mMxPrice = Column("mMxPrice");
    int mMxdProductId = Column("mMxdProductId");
    float mIdPrice = Column("mIdPrice");
    int mIdnProductId = Column("mIdnProductId");
    float InPrice = Column("InPrice");
    int InProductId = Column("InProductId");
};
struct PurchaseCfg : Cfg<PurchaseCfgEntry> {};

}  // namespace Taplo
