// One of the capsules in the machine.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/SceneObject.h"

namespace Taplo {

class NiuDanItem : public engine::Component {
public:
    static constexpr const char* kFallingTag = "NiuDanFallBall";

    void SetIcon(engine::SpritePtr icon);  // tells what is in it
    bool Shows(const engine::SpritePtr& icon) const;

    // It gets heavy and the air no longer carries it, so it sinks to the floor. From there it falls out of the machine.
    void Sink() { Object().tag = kFallingTag; }
    void Fall();

    void Created() override;
    void FixedUpdate() override;
    void LateUpdate() override;

private:
    engine::Ref<engine::SceneObject> _light;
};

}  // namespace Taplo
