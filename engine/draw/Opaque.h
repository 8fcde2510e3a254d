// Occlusion culling: for a picture without clear parts that is laid over the whole screen. What lies below it is not drawn, as
// long as it has not faded. Stands beside the picture:
//
//     + Image                     sprite=Awards/AtlasTexture/hall
//     + Opaque
#pragma once

#include "engine/scene/Component.h"

namespace engine {

struct Opaque : Component {};

}  // namespace engine
