// What the game learns about a player, to read. The text stands in the page's file.
#pragma once

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;

class UIPrivacy : public PageBase {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    Ref<Button> _closeBtn;
};

}  // namespace Taplo
