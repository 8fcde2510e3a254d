// The shapes that a guide's window can have.
#pragma once

#include "game/guides/GuideBase.h"

namespace Taplo {

// So large that the corners of what it shows touch its edge.
class CircleGuide : public GuideBase {
protected:
    engine::Vec2 WindowSize(engine::Vec2 target) const override { return {target.Length(), target.Length()}; }
    float CornerOf(engine::Vec2 window) const override { return window.x / 2; }
};

class RectGuide : public GuideBase {
public:
    float share = 1;    // of the target that shows
    engine::Vec2 size;  // instead, whatever the target's own is

protected:
    engine::Vec2 WindowSize(engine::Vec2 target) const override { return size == engine::Vec2() ? target * share : size; }
    float CornerOf(engine::Vec2) const override { return 48; }
};

}  // namespace Taplo
