// The dark veil of a guide, with a window that has soft edges. The window is the element's own rectangle, so that code only has
// to move and size it, and whatever shall go with it can be its child.
#pragma once

#include "engine/draw/Graphic.h"

namespace Taplo {

class GuideMask : public engine::Graphic {
public:
    float corner = 48;  // radius; a window that is smaller is round

    void Paint(engine::Painter& painter, const engine::Color& tint) override;
    bool IsHit(engine::Vec2) const override { return true; }  // also in the window: see GuideBase
    engine::Box WorldBounds() const override;
};

}  // namespace Taplo
