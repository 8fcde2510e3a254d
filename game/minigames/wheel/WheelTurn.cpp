#include "game/minigames/wheel/WheelTurn.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Taplo {

constexpr int kStepsASecond = 480;
constexpr float kStep = 1.0f / kStepsASecond;
constexpr float kPi = std::numbers::pi_v<float>;

// The hand
constexpr float kDrawBack = 14, kDrawSeconds = 0.45f;
constexpr float kPush = 1400;  // degrees a second, each second

// It is reckoned from its end: at this speed it passes the last border, and the further back, the faster it was.
WheelTurn::WheelTurn(int sector) : _end(float(4 * kSectors - sector) * kSector) {
    constexpr float kLastSpeed = 55;
    _angle = _end - kSector / 2;
    _speed = kLastSpeed;
    while (_speed * _speed < 2 * kPush * (_angle + kDrawBack)) {
        _speed += Braking() * kStep;
        _angle -= _speed * kStep;
    }
    _release = _angle;
    _angle = _speed = 0;
}

// By its axle, and by the pointer: uphill before each border, downhill behind it.
float WheelTurn::Braking() const {
    constexpr float kAxle = 60, kAir = 0.35f, kCreep = 3.8f, kPointer = 260;
    const float slow = std::exp(-_speed * _speed / 3600);
    return kAxle * std::tanh(_speed / 25) + (kAir + kCreep * slow) * _speed + kPointer * std::sin(2 * kPi * _angle / kSector);
}

void WheelTurn::Run(float seconds) {
    _seconds += double(seconds);
    while (_steps < int(_seconds * kStepsASecond)) Step();
}

void WheelTurn::Step() {
    if (const float drawn = float(++_steps) * kStep / kDrawSeconds; drawn < 1) {
        _angle = -kDrawBack * (1 - std::cos(kPi * drawn)) / 2;
    } else {
        _speed += (_angle < _release ? kPush : -Braking()) * kStep;
        _angle += _speed * kStep;
    }
    _bordersPassed = std::max(_bordersPassed, int(std::floor(_angle / kSector + 0.5f)));
    MovePointer();
    _isAtRest |= std::abs(_angle - _end) < 1 && std::abs(_speed) < 8;
}

// A spring, and as long as a border touches it, no further back than that.
void WheelTurn::MovePointer() {
    constexpr float kReach = 9, kBend = 20, kSpring = 2500, kDamping = 22;
    _pointerSpeed -= (kSpring * _pointer + kDamping * _pointerSpeed) * kStep;
    _pointer += _pointerSpeed * kStep;
    const float toBorder = (std::floor(_angle / kSector + 0.5f) + 0.5f) * kSector - _angle;
    if (const float pushed = kBend * (1 - toBorder / kReach); pushed > _pointer && pushed > 0) {
        _pointer = pushed;
        _pointerSpeed = 0;
    }
}

}  // namespace Taplo
