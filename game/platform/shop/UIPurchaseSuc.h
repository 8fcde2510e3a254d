// Tells the player that what he has paid for is his.
#pragma once

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;

class UIPurchaseSuc : public PageBase {
public:
    static constexpr const char* Path = "Purchase/UIPurchaseSuc";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    Ref<engine::SceneObject> _thanks;
    Ref<Button> _confirmBtn;
};

}  // namespace Taplo
