// The start-up component of the first scene: brings the game up, step by step.
#pragma once

#include "game/framework/singletons/MonoSingleton.h"

namespace Taplo {

class GameLaunch : public Common::MonoSingleton<GameLaunch> {
public:
    void Created() override;
    void Started() override;
};

}  // namespace Taplo
