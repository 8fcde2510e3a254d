// Base of the pages that hand out fragments: the keepsake on a stage, and on its plate how many fragments of it there are.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class FragmentPage : public PageBase {
protected:
    void OnStart() override;

    void ShowFrag(int id, float count);
    float FlyFrag(const engine::SceneObject& end) const;  // returns in how many seconds the first one lands there

    Ref<engine::Image> _iconImg, _fragImg;
    Ref<engine::Label> _numTxt, _fragNameTxt;
};

}  // namespace Taplo
