// The boosters below the tray. Each enters itself beside its deed, and from then on tables, shop, wallet, pictures and the
// player's record know it: game/tilematch/Boosters.cpp shows the lines.
//
// A new one takes the next number, RewardType(63). Number and name are saved, so it keeps them for good. `./workbench check`
// names what else it needs.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "game/config/RewardType.h"

namespace Taplo {

struct Booster {
    RewardType type;
    std::string_view name;     // in tables and pages: "Undo"
    std::string_view picture;  // among the general ones: "reward_undo"
    std::string_view advert;   // what the advert is for that brings one to players who have none: "undo"
    std::string_view whyNot;   // said when it finds nothing to do
    bool (*canHelp)();
    bool (*help)();   // false when it could not
    double rest = 0;  // seconds in which a second tap does not count
    int atFirst = 3;  // how many a new player has

    static const std::vector<const Booster*>& All();         // in the order of their numbers
    static const Booster* Find(RewardType type);             // null for what is no booster
    static std::map<RewardType, std::int32_t> FirstStock();  // what a new player has of each
};

class BoosterEntry {
public:
    explicit BoosterEntry(const Booster& booster);
    ~BoosterEntry();
    BoosterEntry(const BoosterEntry&) = delete;

private:
    const Booster _booster;
};

}  // namespace Taplo
