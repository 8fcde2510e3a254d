// Lets the camera see a whole board on every screen, measured by a picture of the board's: 6.7 of them across and 14 high.
#pragma once

#include "engine/draw/SpriteRenderer.h"

namespace Taplo {

class GameCamera : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> board;

    void Started() override;
};

}  // namespace Taplo
