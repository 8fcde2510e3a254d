// Base of every component that can be seen, and often touched.
#pragma once

#include <memory>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Painter;

// Changes how graphics look without touching their own colour: greyed out, tinted.
struct Material {
    Color color;
    bool isGray = false;  // shows the grey twins of pictures, and texts in grey
};

class Graphic : public Component {
public:
    Color color;              // times the material's, times the opacity of all groups above
    bool isTouchable = true;  // false lets fingers through to what lies below
    std::shared_ptr<const Material> material;

    void SetAlpha(float alpha) { color.a = alpha; }

    // Whether it can be painted without holding up the frame. To ask lets workers begin with what is missing.
    virtual bool Prepare() { return true; }
    // Draws itself; `tint` has everything multiplied in already.
    virtual void Paint(Painter& painter, const Color& tint) = 0;
    // Whether the world point is on it; asked only of points within its bounds. By default: in the rectangle.
    virtual bool IsHit(Vec2 world) const;
    // What it covers in the world, at least: outside the camera's view it is not drawn.
    virtual Box WorldBounds() const;

private:
    friend class SceneDrawer;
    bool _hasFailed = false;  // to be drawn: the log shows it once
};

}  // namespace engine
