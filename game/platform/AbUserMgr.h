// Places every installation in one of two groups, once and by chance, for those who compare how the two play. What the player is
// shown and promised is the same in both.
#pragma once

#include "engine/core/Ref.h"
#include "game/framework/singletons/LockedSingleton.h"

namespace Taplo {

class AbUserMgr : public LockedSingleton<AbUserMgr>, public engine::Tracked {
public:
    static constexpr const char *AbUserKey = "_tpAbUser", *BingoScaleKey = "_tpBingoScale";

    void Init();            // the game's start does it
    static int UserType();  // the group: 0 or 1

private:
    static void AssignUserType();
    void OnOnlineConfigUpdate();

    float _defaultScale = 1;  // what holds where the online configuration says nothing: the last one that it gave
};

}  // namespace Taplo
