// How much of a currency has just come or gone: rises and fades.
#pragma once

#include <cstdint>

#include "game/ui/node/Node.h"

namespace engine {
class Label;
}

namespace Taplo {

class EffAddNum : public Node {
public:
    float seconds = 3;  // until it has gone

    void ShowText(engine::Vec2 from, std::int64_t amount, engine::Vec2 to);
    void Leave();  // before its time

    void OnSetup() override;
    void Disabled() override;

private:
    engine::Ref<engine::Label> _numTxt;
};

}  // namespace Taplo
