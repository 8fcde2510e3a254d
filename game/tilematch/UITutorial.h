// Shows a new player the game: three tiles alike, one after the other, and with each a sentence. The player picks them.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
}

namespace Taplo {

class Button;
class GuideMask;
class TileInGame;

class UITutorial : public PageBase {
public:
    static constexpr const char* Path = "Common/UITutorial";

    void Update() override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    struct Step;
    static const Step kSteps[];

    static TileInGame* TileOf(const Step& step);  // null unless it can be picked
    void Show(const Step& step);
    void OnBtnNext();

    const Step* _step = nullptr;
    Ref<GuideMask> _guideMask;
    Ref<engine::Label> _tipTxt;
    Ref<Button> _nextBtn, _closeBtn;
};

}  // namespace Taplo
