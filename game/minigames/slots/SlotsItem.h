// One reel of the slot machine. Its symbols pass the window from above, in their order and without an end; three cells are enough
// to show them.
//
//     reel_0                 at=-232,0 size=222x364
//       + SlotsItem          symbols=9 after=0.15 lasts=2 run="0,0 0.07,-0.01 0.9,1 1,1"
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/core/Task.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class SlotsItem : public engine::Component {
public:
    // --- Set by the template: how many symbols pass in a spin, when it begins, how long it takes and how it runs ---
    int symbols = 9;
    float after = 0, lasts = 2;
    std::shared_ptr<const engine::EaseCurve> run;

    // What it carries, and on which of them the spin will end.
    void Load(std::vector<engine::SpritePtr> band, int stop);
    // Completes when that one reaches the line, with its share of the prize.
    engine::Task<> Spin(int reward);
    void Pulse();  // the symbol on the line

    void Created() override;

private:
    void Turn(double way);  // so many symbols have passed

    std::vector<engine::SpritePtr> _band;
    // Where the band begins, and what stands there before the spin: that must not tell how it will end.
    int _first = 0, _before = 0;
    engine::Completion<> _landing;
    static constexpr int kCells = 3;
    std::array<engine::Ref<engine::Image>, kCells> _cells;
    engine::Ref<engine::Image> _hit;  // the one that will stand on the line
    engine::Ref<engine::Label> _hitAmount;
};

}  // namespace Taplo
