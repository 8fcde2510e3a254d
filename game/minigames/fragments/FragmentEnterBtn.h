// The way into the collection, on the game page. Two of the keepsakes at a time take turns on it.
#pragma once

#include "game/ui/widgets/Button.h"

namespace engine {
class Image;
}

namespace Taplo {

class FragmentEnterBtn : public Button {
public:
    // Given by the template.
    engine::Ref<engine::SceneObject> _spineLight, _imgTip;  // while there is something to collect; there may be no light
    engine::Ref<engine::SceneObject> _guideTr;              // what a guide lights up
    engine::Ref<engine::Image> _nodeIcon1, _nodeIcon2;      // the one that shows, and the next

    void OnSetup() override;
    void Enabled() override;
    void Update() override;

private:
    bool IsGuideDue() const;
    void ShowGuide();
    void SwapIcons();

    float _timer = 0;
};

}  // namespace Taplo
