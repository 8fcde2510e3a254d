#include "game/effects/SpinLight.h"

#include "engine/scene/ComponentType.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<SpinLight>("SpinLight").Is<Node>();

void SpinLight::OnSetup() {
    static constexpr Elements kElements{Element<&SpinLight::_cells>("lamp_{0}")};
    Bind(*this, kElements);
}

void SpinLight::ShowNormalAinm() {
    bool isLit = false;
    for (auto& cell : _cells) {
        cell->StopTweens(false);
        isLit ? cell->LightOn() : cell->LightOff();
        cell->Blink(0.2f);
        isLit = !isLit;
    }
}

void SpinLight::ShowSpinAnim() {
    constexpr float kApart = 0.05f, kStays = 1.2f, kFlickers = 0.1f;
    float delay = 0.1f;
    for (auto& cell : _cells) {
        cell->StopTweens(false);
        cell->LightOff();
        cell->DelayTime(delay += kApart);
        cell->CallFunc([cell] { cell->LightOn(); });
        cell->DelayTime(kStays);
        cell->CallFunc([cell] { cell->Blink(kFlickers); });
        cell->Sequence();
    }
}

}  // namespace Taplo
