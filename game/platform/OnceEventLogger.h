// Reports the first time that the player's diamonds, or a step of the guide, lie in a tier. Only where a value lies counts:
// tiers that it jumps over are not reported.
#pragma once

#include <cstdint>

namespace Taplo {

struct OnceEventLogger {
    static void LogDiamondTier(std::int32_t diamonds);
    static void LogGuardTier(std::int32_t step);
};

}  // namespace Taplo
