// How a tile gets from one place to the next: plain numbers in board units, without a scene. Where a tile is going may
// change on the way; it then bends there and still arrives in time.
#pragma once

#include "engine/core/Math.h"
#include "engine/tween/Ease.h"

namespace Taplo {

// The manner of a move. What a tile may do is a handful of these.
struct TileMove {
    float seconds;
    engine::EaseSettings ease;  // of the way
    float bend = 0;             // swings out by this part of the way; to its left, going forward
    float lift = 0;             // grows by this much on the way, as if it came nearer, and settles at its end
    float tilt = 0;             // degrees that it leans to the side it flies to
    float endScale = 1;
    engine::EaseSettings scaleEase{engine::Ease::InBack};
};

class TileMotion {
public:
    void Rest(engine::Vec2 at, float size = 1);
    // From where it is; the move must outlive it. The size is that of tiles where it goes.
    void Go(const TileMove& move, engine::Vec2 to, float size = 1, float delay = 0);
    void Aim(engine::Vec2 to) { _aim = to; }  // also when it has arrived: it slides there

    void Wobble();  // a short shake of the head, whatever else it does

    void Step(float seconds);
    bool HasArrived() const { return !_move; }
    bool IsMoving() const { return _move || _goal != _aim || _wobble > 0; }

    engine::Vec2 At() const { return _at; }
    float Scale() const { return _scale; }
    float Turn() const;  // degrees

private:
    engine::Vec2 _at, _from, _goal, _aim;  // the goal follows the aim
    const TileMove* _move = nullptr;
    float _time = 0;  // below 0 while it waits
    float _scale = 1, _fromScale = 1, _endScale = 1, _turn = 0, _fromTurn = 0;
    float _wobble = 0;  // what is left of it, from 1 on
};

}  // namespace Taplo
