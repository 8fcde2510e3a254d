// Points at the suitcase on the game page, while its time runs.
#pragma once

#include "game/guides/GuideLayer.h"

namespace Taplo {

class UITutorialSuitcaseProgress : public GuideLayer {
public:
    static constexpr const char* Path = "Game/Prefab/UITutorialSuitcaseProgress";
};

}  // namespace Taplo
