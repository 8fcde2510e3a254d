// An icon that flies from where a reward was earned to where it is counted. UIParticleMove has a stock of them.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace Taplo {

struct FlyPath {
    engine::Vec3 startPos, endPos, midPos;  // world; not every flight goes by the middle
};

class FlyItem : public engine::Component {
public:
    void SetIcon(engine::SpritePtr icon);  // null: nothing is seen, but it flies
    void ShowCoinAnim() { ResetColor(); }
    void HideCoinAnim() { ResetColor(); }

    void Created() override;

private:
    void ResetColor();
    engine::Ref<engine::Image> _image;
};

}  // namespace Taplo
