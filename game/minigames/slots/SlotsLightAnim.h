// The lamps around the reels. Each child of the element is one, and their pattern, as the page's file has it, runs round the
// strip.
#pragma once

#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace engine {
class Image;
}

namespace Taplo {

class SlotsLightAnim : public engine::Component {
public:
    void ShowNormalAinm() { Run(0.3f); }
    void ShowHitAnim() { Run(0.1f); }  // three times as fast

    void Created() override;

private:
    void Run(float stepSeconds);
    void Switch();

    std::vector<engine::Ref<engine::Image>> _lamps;
    std::vector<engine::SpritePtr> _pattern;
    int _step = 0;
    engine::Sequence _running = engine::Sequence::None();
};

}  // namespace Taplo
