#include "game/framework/audio/VibrationHelper.h"

#include "engine/platform/Haptics.h"

namespace Taplo {

static void Play(engine::Impact impact) {
    if (VibrationHelper::Enabled) engine::The<engine::Haptics>().Play(impact);
}

void VibrationHelper::ImpactLight() { Play(engine::Impact::Light); }
void VibrationHelper::ImpactMedium() { Play(engine::Impact::Medium); }
void VibrationHelper::ImpactHeavy() { Play(engine::Impact::Heavy); }

}  // namespace Taplo
