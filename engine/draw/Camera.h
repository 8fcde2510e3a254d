// Which part of the world is on the screen.
#pragma once

#include <functional>
#include <optional>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera : public Component {
public:
    static Camera* Main();  // the first active one
    // From the world to the screen's pixels, from the top left corner. Without a camera the whole canvas is seen.
    static Placement MainView();

    float orthographicSize = 0;  // half of the height that it sees, in world units; 0 follows the canvas
    // The part of the screen that it fills. One as large as the screen that is moved a little moves all that is seen.
    Box viewport{{0, 0}, {1, 1}};
    Color background = Color::Hex(0x8fd8f2);

    // A camera draws what touches this volume: by default what it sees. Set from a callback before each cull, or for good.
    std::function<void(Camera&)> onPreCull;
    void SetCullingMatrix(const Mat4& worldToClip) { _culling = worldToClip; }
    void ResetCullingMatrix() { _culling.reset(); }
    Box ViewportPixels() const;
    Box CullingBox() const;  // the volume, as seen from the front, in the world
    Mat4 WorldToCamera() const;

    Placement WorldToPixels() const;
    Vec2 ToPixel(Vec2 world) const { return WorldToPixels() * world; }  // pixels from the top left corner
    Vec2 ToWorld(Vec2 pixel) const { return WorldToPixels().Inverse() * pixel; }

    void Enabled() override;
    void Disabled() override;

private:
    std::optional<Mat4> _culling;
};

}  // namespace engine
