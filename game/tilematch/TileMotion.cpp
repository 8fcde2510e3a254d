#include "game/tilematch/TileMotion.h"

#include <cmath>

namespace Taplo {

using engine::Lerp;
using engine::Vec2;

namespace {

// Up, down past its size and back: a tile that is lifted, and gives a little when it is set down.
float Lifted(float part) {
    constexpr float kDown = 0.8f, kGive = 0.35f;
    return part < kDown ? std::sin(engine::kPi * part / kDown) : -kGive * std::sin(engine::kPi * (part - kDown) / (1 - kDown));
}

}  // namespace

void TileMotion::Rest(Vec2 at, float size) {
    *this = {};
    _at = _from = _goal = _aim = at;
    _scale = size;
}

void TileMotion::Go(const TileMove& move, Vec2 to, float size, float delay) {
    _move = &move;
    _from = _at;
    _goal = _aim = to;
    _time = -delay;
    _fromScale = _scale;
    _endScale = move.endScale * size;
    _fromTurn = _turn;
}

void TileMotion::Wobble() {
    if (_wobble == 0) _wobble = 1;
}

float TileMotion::Turn() const {
    constexpr float kDegrees = 8, kSwings = 2;
    return _turn + kDegrees * _wobble * std::sin(2 * engine::kPi * kSwings * _wobble);
}

void TileMotion::Step(float seconds) {
    constexpr float kWobble = 0.4f;  // seconds
    _wobble = std::max(_wobble - seconds / kWobble, 0.0f);
    constexpr float kSlide = 16, kNear = 0.002f;  // how fast the goal follows, and when it is there
    _goal = Lerp(_goal, _aim, 1 - std::exp(-kSlide * seconds));
    if ((_aim - _goal).Length() < kNear) _goal = _aim;
    if (!_move) {
        _at = _goal;
        return;
    }
    _time += seconds;
    if (_time < 0) return;

    const TileMove& move = *_move;
    const float part = std::min(_time / move.seconds, 1.0f), time = part * move.seconds;
    const Vec2 way = _goal - _from;
    const float aside = move.bend * std::sin(engine::kPi * part);
    _at = Lerp(_from, _goal, EaseAt(move.ease, time, move.seconds)) + Vec2{-way.y, way.x} * aside;
    _scale = Lerp(_fromScale, _endScale, EaseAt(move.scaleEase, time, move.seconds)) * (1 + move.lift * Lifted(part));
    _turn = _fromTurn * (1 - part) - std::copysign(move.tilt, way.x) * std::sin(engine::kPi * part);
    if (part >= 1) {
        _at = _goal;
        _scale = _endScale;
        _turn = 0;
        _move = nullptr;
    }
}

}  // namespace Taplo
