// Closes the first tutorial: the player knows it all now. A tap anywhere goes on, once he can have read it.
#pragma once

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;
class Node;

class UITutorialFinish : public PageBase {
public:
    static constexpr const char* Path = "Game/Prefab/UITutorialFinish";

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnTipShown();

    Ref<Button> _bgBtn;
    Ref<Node> _tipNode;
};

}  // namespace Taplo
