#include "game/platform/store/IAPManager.h"

#include "engine/loop/Clock.h"
#include "game/framework/core/StartUp.h"
#include "game/platform/SdkManager.h"
#include "game/platform/iap/PayOrderFlow.h"
#include "game/platform/store/TestStore.h"
#include "game/ui/page/TipMgr.h"

namespace Taplo {

using engine::Bind;
using engine::Task;
using engine::The;

static const StartUp step(StartStep::Shop, [] { IAPManager::Instance().Init(); });

static void TellFailure() { TipMgr::GetInstance().ShowTip(RegionLocaleMgr::GetText("Purchase failed, please try again later.")); }

void IAPManager::Init() {
    if (!StoreBilling::Instance()) StoreBilling::CreateInstance<TestStore>();
    auto& store = The<StoreBilling>();
    store.onPaid.Add(Bind<&IAPManager::OnPaid>(this));
    store.onFailed.Add(Bind<&IAPManager::OnFailed>(this));
    PayOrderFlow::storePurchase = [](const PurchaseCfgEntry& row) { IAPManager::Instance().StartPurchase(row); };
    _opening = OpenStore();
}

Task<> IAPManager::OpenStore() { _isOpen = co_await The<StoreBilling>().Start(); }

void IAPManager::StartPurchase(const PurchaseCfgEntry& row) {
    if (!_purchase.IsPending()) _purchase = Purchase(row);
}

// A store that does not answer keeps nobody from trying again.
Task<> IAPManager::Purchase(PurchaseCfgEntry row) {
    constexpr double kPatience = 5;
    const auto& clock = The<engine::Clock>();
    const auto isLate = [&clock, end = clock.UnscaledTime() + kPatience] { return clock.UnscaledTime() > end; };

    if (!_isOpen && !_opening.IsPending()) _opening = OpenStore();
    co_await engine::Until([&] { return !_opening.IsPending() || isLate(); });
    _isOrdered = true;
    if (_isOpen) _isOpen = The<StoreBilling>().Buy(row);  // one that refuses is opened anew by the next purchase
    if (!_isOpen) co_return TellFailure();

    const ProductPrice price = PayOrderFlow::GetPrice(row);
    SdkManager::TaEventLog(AnalyticsEvents::IapEvent, {{"iap_productId", row.mUsdProductId},
                                                       {"iap_step", "showOrder"},
                                                       {"iap_orderNo", "gppay"},
                                                       {"iap_url", "gppay"},
                                                       {"iap_value", price.Rounded()},
                                                       {"iap_currency", std::string(price.currency)}});
    SdkManager::TaEventLog(AnalyticsEvents::StoreClick,
                           {{"Iap-id", row.mId}, {"price", ProductPrice::Of(row, GameRegion::USD).Rounded()}});
    co_await engine::Until([&] { return !_isOrdered || isLate(); });
}

void IAPManager::OnPaid(const StorePurchase& purchase) {
    _isOrdered = false;
    if (PurchaseProductMgr::Instance().DealPurchaseSucPro(purchase.product, purchase.transactionId))
        The<StoreBilling>().Finish(purchase);
}

void IAPManager::OnFailed(PurchaseFailure failure) {
    _isOrdered = false;
    if (failure != PurchaseFailure::Cancelled) TellFailure();
}

}  // namespace Taplo
