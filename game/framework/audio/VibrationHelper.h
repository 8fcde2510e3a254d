// The switch in front of the device's vibration. Features ask SoundHelper, which keeps pulses apart.
#pragma once

namespace Taplo {

struct VibrationHelper {
    static inline bool Enabled = true;
    static void ImpactLight();
    static void ImpactMedium();
    static void ImpactHeavy();
};

}  // namespace Taplo
