// Counts down on a text, by the second, as a clock shows it: 05:00:00, 04:59.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace Taplo {

class ExplandClass : public engine::Component {
public:
    // How much is left is asked for, so that it goes by the clock of whoever waits. The countdown ends with 00:00, and as soon as
    // the text is made to say something else.
    static void CountTime(engine::Label& text, std::function<std::int64_t()> secondsLeft);

    void Update() override;

private:
    void Show(std::int64_t left);

    std::function<std::int64_t()> _secondsLeft;
    std::int64_t _left = 0;
    std::string _shown;
};

}  // namespace Taplo
