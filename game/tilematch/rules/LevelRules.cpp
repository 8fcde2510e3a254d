#include "game/tilematch/rules/LevelRules.h"

#include <algorithm>

namespace Taplo {

int MapOfLevel(int level) {
    constexpr int kFirstAgain = 11;
    return level <= kMapCount ? std::max(level, 1) : kFirstAgain + (level - kFirstAgain) % (kMapCount - kFirstAgain + 1);
}

int PlayedLevel(int reachedLevel, engine::Random& random) {
    constexpr int kLast = 999, kFirstDrawn = 100;
    return reachedLevel >= 1 && reachedLevel <= kLast ? reachedLevel : int(random.Whole(kFirstDrawn, kLast));
}

int TileKindCount(int level) {
    if (level <= 4) return level + 2;
    if (level <= 9) return 6;
    return std::min(level / 100 + 7, 15);
}

TileCategory LevelTileCategory(int level) {
    constexpr int kFirst = 5;
    constexpr TileCategory kTurns[] = {TileCategory::Power, TileCategory::Wheel, TileCategory::ScrapingCard,
                                       TileCategory::Niudan};
    return level < kFirst ? TileCategory::Normal : kTurns[(level - kFirst) % 4];
}

Deck Deck::OfLevel(int level, const std::function<bool(TileCategory)>& canOpen) {
    TileCategory special = LevelTileCategory(level);
    const bool isGame = special != TileCategory::Normal && special != TileCategory::Power;
    if (isGame && !canOpen(special)) special = TileCategory::Normal;
    return {.kinds = TileKindCount(level) + (special != TileCategory::Normal), .special = special, .isGuided = level == 1};
}

}  // namespace Taplo
