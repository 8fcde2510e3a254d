#include "game/platform/store/TestStore.h"

#include "game/framework/util/PrefsUtil.h"
#include "game/platform/store/UITestStore.h"
#include "game/ui/Dador.h"

namespace Taplo {

namespace {

struct Receipt {
    std::string id, type, transactionId;
    bool isFinished = false;
    void Fields(SavedFields& fields) { fields("id", id)("type", type)("transactionId", transactionId)("isFinished", isFinished); }
};

// What a store knows on its own side.
struct Ledger {
    std::int32_t sold = 0;
    std::vector<Receipt> receipts;
    void Fields(SavedFields& fields) { fields("sold", sold)("receipts", receipts); }

    static Ledger Load() { return PrefsUtil::GetJson("TestStore", Ledger()); }
    void Save() const { PrefsUtil::SetJson("TestStore", *this); }
};

}  // namespace

Task<bool> TestStore::Start() {
    if (faults.delay > 0) co_await engine::DelayUnscaled(faults.delay);
    if (faults.isClosed) co_return false;
    for (auto& [id, type, transactionId, isFinished] : Ledger::Load().receipts)
        Report({{id, type}, transactionId, isFinished}).Forget();
    co_return true;
}

bool TestStore::Buy(const PurchaseCfgEntry& row) {
    if (faults.isClosed) return false;
    ShowSheet(row).Forget();
    return true;
}

Task<> TestStore::ShowSheet(PurchaseCfgEntry row) {
    const auto page = co_await Dador::OpenPage<UITestStore>(UITestStore::Path, row.mId);
    const auto answer = co_await page->WaitForAnswer();
    StorePurchase purchase{{row.mPurchaseId, row.mGoogleProductType}, ""};
    if (answer == UITestStore::Answer::Paid) {
        Ledger ledger = Ledger::Load();
        purchase.transactionId = fmt::format("test-{}", ++ledger.sold);
        ledger.receipts.push_back({row.mPurchaseId, row.mGoogleProductType, purchase.transactionId});
        ledger.Save();
        co_return co_await Report(purchase);
    }
    onFailed.Raise(answer == UITestStore::Answer::Failed ? PurchaseFailure::Failed : PurchaseFailure::Cancelled);
}

Task<> TestStore::Report(StorePurchase purchase) {
    co_await engine::DelayUnscaled(faults.delay);
    for (int i = 0; i < faults.answers; ++i) onPaid.Raise(purchase);
}

void TestStore::Finish(const StorePurchase& purchase) {
    Ledger ledger = Ledger::Load();
    for (auto& receipt : ledger.receipts) receipt.isFinished |= receipt.transactionId == purchase.transactionId;
    std::erase_if(ledger.receipts, [](auto& receipt) { return receipt.isFinished && receipt.type != "NonConsumable"; });
    ledger.Save();
}

}  // namespace Taplo
