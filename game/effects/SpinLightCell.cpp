#include "game/effects/SpinLightCell.h"

#include "engine/scene/ComponentType.h"

namespace Taplo {

static const auto type =
    engine::Describe<SpinLightCell>("SpinLightCell").Is<Node>().Field("_imgLight", &SpinLightCell::_imgLight);

void SpinLightCell::Blink(float seconds) {
    DelayTime(seconds);
    CallFunc([this] { SwitchLight(); });
    Repeat();
    Sequence();
}

}  // namespace Taplo
