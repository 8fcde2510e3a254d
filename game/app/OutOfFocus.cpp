#include "game/app/OutOfFocus.h"

#include "engine/scene/ComponentType.h"
#include "game/effects/post/Blur.h"
#include "game/ui/page/Dimmer.h"

namespace Taplo {

static const auto type = engine::Describe<OutOfFocus>("OutOfFocus").Field("dimmer", &OutOfFocus::dimmer);

void OutOfFocus::LateUpdate() {
    constexpr float kRadius = 12;
    Get<Post::Blur>()->radius = dimmer ? kRadius * dimmer->Darkness() : 0;
}

}  // namespace Taplo
