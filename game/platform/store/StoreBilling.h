// The store that takes real money, as the game sees it. Only IAPManager asks it for anything.
#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Task.h"
#include "game/framework/core/Singleton.h"
#include "game/platform/iap/PurchaseProductMgr.h"

namespace Taplo {

struct StorePurchase {
    StoreProduct product;
    std::string transactionId;
    bool wasFinished = false;  // long ago, maybe by another installation
};

enum class PurchaseFailure { Cancelled, Failed };  // by the player; by whatever else

class StoreBilling : public Singleton<StoreBilling> {
public:
    void OnInit() override {}
    virtual engine::Task<bool> Start() = 0;             // true when the store sells now
    virtual bool Buy(const PurchaseCfgEntry& row) = 0;  // true when it took the order, whose end it reports
    virtual void Finish(const StorePurchase& purchase) = 0;

    // Both on the main thread: AdMediation says how an event of another thread gets there. What is paid comes again after each
    // start until it is finished, and what is NonConsumable always, so that a new installation has it too.
    engine::Signal<const StorePurchase&> onPaid;
    engine::Signal<PurchaseFailure> onFailed;
};

}  // namespace Taplo
