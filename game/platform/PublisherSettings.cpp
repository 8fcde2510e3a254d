#include "game/platform/PublisherSettings.h"

#include "game/framework/core/LoadHooks.h"
#include "game/framework/util/JsonFields.h"

namespace Taplo {

static void Read(JsonFields& from, PublisherSettings& to) { PublisherSettings::Visit(to, from); }

static const LoadHook hook(LoadMoment::BeforeFirstScene,
                           [] { RegisterSettings<PublisherSettings, &Read>(engine::The<engine::Assets>()); });

}  // namespace Taplo
