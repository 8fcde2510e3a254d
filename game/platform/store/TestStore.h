// Stands in for the store where there is none: a sheet that says that it is a test and takes no money. As a real one it keeps
// what was paid until the game has finished it. Tests and films tell it what shall go wrong.
#pragma once

#include "game/platform/store/StoreBilling.h"
#include "game/ui/page/PageBase.h"

namespace Taplo {

class TestStore : public StoreBilling, public engine::Tracked {
public:
    struct Faults {
        bool isClosed = false;
        float delay = 0;  // seconds by which all that it says comes late
        int answers = 1;  // how often it reports each purchase: 0 is never
    };
    Faults faults;

    ~TestStore() override { EndTasks(); }

    Task<bool> Start() override;
    bool Buy(const PurchaseCfgEntry& row) override;
    void Finish(const StorePurchase& purchase) override;

private:
    Task<> ShowSheet(PurchaseCfgEntry row);
    Task<> Report(StorePurchase purchase);
};

}  // namespace Taplo
