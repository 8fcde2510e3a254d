// A button that opens the free cards of the day, for any page:
//
//     card_btn : ScrapingCard/ScratchersEnterBtn
#pragma once

#include "game/ui/widgets/Button.h"

namespace engine {
class Label;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class ScratchersEnterBtn : public Button {
public:
    // Given by the template.
    engine::Ref<engine::SceneObject> scratch, tomorrow;  // while there are cards, and when today's are used up
    engine::Ref<engine::SceneObject> hand;
    engine::Ref<engine::Label> CardTime;  // how many there are
    engine::Ref<engine::SkeletonView> skeletonGraphic;

    void OnSetup() override;
    void Enabled() override { SetTimes(); }

    void ShowBtnAnim();  // a pulse, soon after its page has come

private:
    void SetTimes();
    void OnEnterClick();
};

}  // namespace Taplo
