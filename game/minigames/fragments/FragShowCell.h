// One keepsake of the collection: how many of its fragments the player has, and the way to the reward when they are complete.
#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class Button;

class FragShowCell : public engine::Component {
public:
    void SetItem(int id);  // as the collection has it now
    void Refresh();        // the bar follows what has changed
    int Id() const { return _id; }

    void Created() override;

private:
    void OnClaimClick();
    void ShowCount(double count);

    int _id = 0;
    float _shown = 0;
    engine::Ref<engine::SceneObject> _progressBg;
    engine::Ref<engine::Image> _iconImg, _progressImg;
    engine::Ref<engine::Label> _nameTxt, _progressTxt;
    engine::Ref<Button> _buyBtn;
    engine::Tween _filling;
};

}  // namespace Taplo
