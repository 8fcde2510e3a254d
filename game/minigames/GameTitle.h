// The ribbon over a small game (Kit/GameTitle): it bears the game's name, and "You won!" on its back.
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class GameTitle : public engine::Component {
public:
    void Turn();
};

}  // namespace Taplo
