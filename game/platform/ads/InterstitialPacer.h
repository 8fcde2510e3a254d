// Counts how often the player leaves a reward page without the advert that it offers. Every third time one comes by itself:
// not there, but once the level is over and its page goes.
#pragma once

#include <string>

#include "engine/core/Task.h"

namespace Taplo {

class InterstitialPacer {
public:
    static void TryShowInterstitial(std::string placement);
    static engine::Task<> ShowDue();  // completes at once when there is none; for whoever opens the next level

private:
    static constexpr int kShowInterval = 3;
    static inline std::string due;  // its placement
};

}  // namespace Taplo
