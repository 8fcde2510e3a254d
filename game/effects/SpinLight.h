// A ring of twelve lamps, lamp_0 to lamp_11. Every other one shines, in turns, until something spins.
#pragma once

#include <array>

#include "game/effects/SpinLightCell.h"

namespace Taplo {

class SpinLight : public Node {
public:
    void ShowNormalAinm();
    void ShowSpinAnim();  // they light up one after another, and then they flicker

    void OnSetup() override;
    void Enabled() override { ShowNormalAinm(); }

private:
    std::array<engine::Ref<SpinLightCell>, 12> _cells;
};

}  // namespace Taplo
