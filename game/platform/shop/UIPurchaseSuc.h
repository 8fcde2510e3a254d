// Thanks the player for what he has paid for: it names everything that has arrived, also what comes while it is open, and lets it
// fly to its balances.
#pragma once

#include <array>
#include <vector>

#include "game/config/PurchaseCfg.h"
#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;

class UIPurchaseSuc : public PageBase {
public:
    static constexpr const char* Path = "Purchase/UIPurchaseSuc";

    void Update() override { ShowArrived(); }

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs&) override { ShowArrived(); }
    void OnStart() override;
    void OnHide() override;
    void OnClosed() override;
    void OnBackKey() override { OnConfirmBtn().Forget(); }

private:
    void ShowArrived();
    Task<> OnConfirmBtn();

    std::vector<PurchaseCfgEntry> _products;  // one of each kind, with the sum of all its rewards
    bool _isConfirmed = false;                // what comes now is for the next page

    Ref<engine::SceneObject> _thanks;
    std::array<Ref<engine::SceneObject>, 3> _cells;
    Ref<Button> _confirmBtn;
};

}  // namespace Taplo
