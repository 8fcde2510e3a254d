#include "game/platform/ads/UIHouseBanner.h"

#include "engine/scene/ComponentType.h"

namespace Taplo {

static const auto type =
    engine::Describe<UIHouseBanner>("UIHouseBanner").Is<PageBase>().Field("from", &UIHouseBanner::from).Page();

}  // namespace Taplo
