// The piece that is heard while the player plays: 64 bars for kalimba, marimba and glockenspiel.
#pragma once

#include "tools/sounds/Wave.h"

namespace sounds {

Wave MakeMusic();

}  // namespace sounds
