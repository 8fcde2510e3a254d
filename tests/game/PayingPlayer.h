// One run of the game with all that buying needs, on a folder that outlives it, and the player who pays in his browser.
#pragma once

#include <algorithm>
#include <atomic>
#include <string>
#include <vector>

#include "engine/files/Preferences.h"
#include "engine/files/Store.h"
#include "game/config/Tables.h"
#include "game/data/PlayerPrefsData.h"
#include "game/platform/iap/IapMgr.h"
#include "game/platform/iap/IapSettings.h"
#include "game/platform/iap/PayOrderFlow.h"
#include "game/platform/iap/PurchaseProductMgr.h"
#include "tests/engine/FullDisk.h"
#include "tests/game/PageStage.h"
#include "tests/game/PaymentServer.h"

namespace Taplo {

class PayingPlayer : public PageStage {
public:
    static constexpr std::int64_t kNow = 1'767'261'600;  // seconds
    explicit PayingPlayer(const std::string& saves, const std::string& server = "https://pay.example", double now = kNow)
        : store(saves, std::make_unique<FullDisk>(room)) {
        clock.SetUnixSeconds(now);
        RegisterTables(assets);
        RegisterIapSettings(assets);
        folder.Write("Dador/Settings/IapSettings.json",
                     R"({"rootUrl": ")" + server + R"(", "signKey": ")" + PaymentServer::kSignKey + R"("})");
        folder.Write("Dador/Cfgs/PurchaseCfg.table", ReadAsset("tables/Dador/Cfgs/PurchaseCfg.table"));
        for (const char* page : {"Purchase/UIPurchaseSuc", "Purchase/UIPurchaseReward", "Common/TipLayer"})
            WritePage(page, "Page anchor=stretch\n  + Canvas order=200\n  + PageBase _isPopup\n");
        for (const char* page : {"Purchase/UIReconnect", "Common/TipLoading"}) TakePage(page);
        PayOrderFlow::openPaymentPage = [this](const std::string& address) {
            payAddresses.push_back(address);
            return true;
        };
        PayOrderFlow::storePurchase = [this](const PurchaseCfgEntry& row) { atStore.push_back(row.mPurchaseId); };
        The<PurchaseProductMgr>().Init();
        The<IapMgr>().Init();
        The<PayOrderFlow>().Init();
        The<IapMgr>().LoginOfBuyer();
    }
    ~PayingPlayer() override {
        PayOrderFlow::openPaymentPage = &engine::device::OpenAddress;
        PayOrderFlow::storePurchase = nullptr;
    }

    void Wait(float seconds) {
        for (float end = float(clock.UnscaledTime()) + seconds; float(clock.UnscaledTime()) < end;) {
            loop.WaitForLoads();
            loop.Step(0.05f);
        }
    }
    bool Await(const Task<bool>& deed) { return loop.Await(deed); }
    static const PurchaseCfgEntry& Row(const std::string& storeId) {
        return *std::ranges::find(The<PurchaseProductMgr>().CfgList(), storeId, &PurchaseCfgEntry::mPurchaseId);
    }
    void Buy(const std::string& storeId) { The<PayOrderFlow>().BuyProduct(Row(storeId)); }
    void Tap(const PageBase& page, const std::string& element) { input.TapObject(*page.Object().Find("root_node/" + element)); }
    void Login() {
        Await(Client().Login());
        Wait(3);
    }
    IapMgr& Client() const { return The<IapMgr>(); }

    std::atomic<int> room = FullDisk::kRoom;  // 0: the disk refuses, or the battery is empty
    engine::Store store;
    engine::Preferences preferences;
    std::vector<std::string> payAddresses, atStore;

private:
    void TestBody() override {}
};

}  // namespace Taplo
