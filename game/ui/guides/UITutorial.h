// A guide that explains, step by step, with a sentence to each. A tap anywhere goes on; whoever asked shows the next step or
// hides it.
#pragma once

#include <string_view>

#include "game/ui/guides/GuidePage.h"

namespace engine {
class Label;
}

namespace Taplo {

class UITutorial : public GuidePage {
public:
    static constexpr const char* Path = "Common/UITutorial";

    void Show(engine::SceneObject& target, std::string_view tip, CallBack callBack, bool showHand, bool showMask);

protected:
    void OnCreate() override;
    void OnBtnNext() override;

private:
    Ref<engine::SceneObject> _tipNode, _handSpine;
    Ref<engine::Label> _tipTxt;
};

}  // namespace Taplo
