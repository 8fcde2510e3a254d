// Reports through which channel the player came, as soon as the attribution service knows, and tells the payment server the
// service's name for the installation. It ends with that service.
#pragma once

#include "engine/core/Task.h"
#include "game/platform/Attribution.h"

namespace Taplo {

struct AttributionTracker {
    static engine::Task<> PollAttribution(Attribution& service);
};

}  // namespace Taplo
