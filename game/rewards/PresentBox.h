// The present on the game page. It comes every three minutes.
#pragma once

#include "game/rewards/TimedBox.h"

namespace Taplo {

class PresentBox : public TimedBox {
public:
    PresentBox() : TimedBox({.waits = "idle", .isReady = "tishi", .opens = "open"}) {}

    void OnSetup() override;

protected:
    BoxState State() override { return SecondsLeft() > 0 ? BoxState::Counting : BoxState::Ready; }
    int SecondsLeft() override;
    bool Draw() override;
    engine::Task<> Show() override;
    std::string_view WhyNot() override { return "Please Wait!"; }

private:
    void BeginWait();
};

}  // namespace Taplo
