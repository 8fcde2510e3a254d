// A guide that explains, step by step, with a sentence to each. A tap anywhere goes on; whoever asked shows the next step or
// hides it.
#pragma once

#include <string_view>

#include "game/guides/GuideLayer.h"

namespace engine {
class Label;
}

namespace Taplo {

class GuideMask;

class UITutorial : public GuideLayer {
public:
    static constexpr const char* Path = "Common/UITutorial";

    void Show(engine::SceneObject& target, std::string_view tip, CallBack callBack, bool showHand, bool showMask);

protected:
    void OnCreate() override;
    void OnBtnNext() override { Answer(true); }

private:
    Ref<GuideMask> _mask;
    Ref<engine::SceneObject> _tipNode, _handSpine;
    Ref<engine::Label> _tipTxt;
};

}  // namespace Taplo
