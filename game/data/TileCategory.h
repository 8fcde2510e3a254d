// What three alike tiles bring besides diamonds.
#pragma once

#include <cstdint>

namespace Taplo {

enum class TileCategory : std::int32_t {
    Normal = 0,
    Power = 1,         // fills the star bar
    Wheel = 2,         // these open their game
    Niudan = 3,        // the capsule gacha
    ScrapingCard = 4,  // the scratch card
};

}  // namespace Taplo
