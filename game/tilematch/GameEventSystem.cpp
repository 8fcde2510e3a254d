#include "game/tilematch/GameEventSystem.h"

#include "engine/scene/ComponentType.h"

namespace Taplo {

static const auto type = engine::Describe<GameEventSystem>("GameEventSystem");

}  // namespace Taplo
