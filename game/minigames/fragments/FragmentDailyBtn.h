// Today's free fragments, on the game page; once the player has them, tomorrow's.
#pragma once

#include "game/ui/widgets/Button.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class FragmentDailyBtn : public Button {
public:
    // Given by the template.
    engine::Ref<engine::SceneObject> _spineLight, _imgTip;  // as long as they can be taken; there may be no light
    engine::Ref<engine::Image> _nodeIcon;
    engine::Ref<engine::Label> _txtNum;

    void OnSetup() override;
    void Enabled() override;
    void Disabled() override;

private:
    void UpdateView();
    void Wobble();

    engine::Sequence _wobbling = engine::Sequence::None();
};

}  // namespace Taplo
