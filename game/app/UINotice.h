// What the player must know of saving: there is no room for it, or another copy of the game has the save folder.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class Button;

class UINotice : public PageBase {
public:
    static constexpr const char* Path = "Common/UINotice";

    // Told once until everything is saved again, and only when trying again did not help by itself. A second copy of the game
    // gets no further than here: its task never ends.
    static Task<> WatchSaving();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    static Task<> TellOfFailures();
    void ShowSecondCopy();
    Task<> OnOkBtn();

    Ref<engine::Image> _picture;
    Ref<engine::Label> _titleTxt, _descTxt, _okTxt;
    Ref<Button> _okBtn, _closeBtn;
};

}  // namespace Taplo
