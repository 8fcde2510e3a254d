#include "game/toolbox/ui/SetScreen.h"

#include "engine/core/Log.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Screen.h"

namespace Taplo {

static const auto type =
    engine::Describe<SetScreen>("SetScreen").Field("UpImage", &SetScreen::UpImage).Field("ySize", &SetScreen::ySize);

void SetScreen::Enabled() {
    const engine::Vec2 pixels = engine::The<engine::Screen>().pixels;
    if (_isLowered || pixels.x / pixels.y >= 0.5f) return;
    _isLowered = true;
    for (const std::string& path : UpImage) {
        engine::SceneObject* image = Object().Find(path);
        if (image)
            image->SetLocalPosition(image->LocalPosition() - engine::Vec3(0, ySize));
        else
            engine::LogError("'{}' has no '{}' to lower", Object().Name(), path);
    }
}

}  // namespace Taplo
