// Sells for real money through the store, and hands over what the store says was paid. Buttons ask PayOrderFlow, which knows
// whether the payment server comes first.
//
// The store reports a purchase again at each start until it is finished there, and it is finished only when the player's copy
// of the product is on the disk. So nothing that was paid is lost.
#pragma once

#include "game/framework/singletons/MonoSingleton.h"
#include "game/platform/store/StoreBilling.h"

namespace Taplo {

class IAPManager : public MonoSingleton<IAPManager> {
public:
    void Init();
    // One at a time. When two special ones in a row fail, OnPurchaseFailed goes out.
    void StartPurchase(const PurchaseCfgEntry& row, bool isSpecial = false);
    void SetSpecialItem() { _isSpecialItem = true; }  // the one under way is special

    void OnTeardown() override { StoreBilling::DestroyInstance(); }

private:
    engine::Task<> OpenStore();
    engine::Task<> Purchase(PurchaseCfgEntry row, bool isSpecial);
    void OnPaid(const StorePurchase& purchase);
    void OnFailed(PurchaseFailure failure);

    bool _isOpen = false, _isSpecialItem = false;
    int _specialFailCount = 0;
    engine::Completion<> _ordered;  // is set when the store says how it ended
    engine::Task<> _opening, _purchase;
};

}  // namespace Taplo
