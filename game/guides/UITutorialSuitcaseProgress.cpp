#include "game/guides/UITutorialSuitcaseProgress.h"

#include "engine/scene/ComponentType.h"

namespace Taplo {

static const auto type = engine::Describe<UITutorialSuitcaseProgress>("UITutorialSuitcaseProgress").Is<GuideLayer>().Page();

}  // namespace Taplo
