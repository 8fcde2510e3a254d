#include "game/minigames/wheel/WheelTurn.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <tuple>
#include <utility>

namespace Taplo {

constexpr int kStepsASecond = 480;
constexpr float kStep = 1.0f / kStepsASecond;
constexpr float kPi = std::numbers::pi_v<float>;
constexpr int kRounds = 3;

// The hand
constexpr float kDrawBack = 14, kDrawSeconds = 0.28f;
constexpr float kPush = 3200;  // degrees a second, each second

// It is reckoned from its end: from the last border back to the push, where it was as fast as the hand made it.
WheelTurn::WheelTurn(int sector, float liveliness) : _end(float(kRounds * kSectors - sector) * kSector) {
    constexpr float kSlowest = 55, kFastest = 110;
    _angle = _end - kSector / 2;
    _speed = kSlowest + liveliness * (kFastest - kSlowest);
    while (_speed * _speed < 2 * kPush * (_angle + kDrawBack)) {
        _angle -= _speed * kStep;
        _speed += Braking() * kStep;
    }
    _releaseAngle = std::exchange(_angle, 0);
    _releaseSpeed = std::exchange(_speed, 0);
}

// By its axle, and by the pointer: uphill before each border, downhill behind it.
float WheelTurn::Braking() const {
    constexpr float kAxle = 135, kAir = 0.5f, kCreep = 5.7f, kPointer = 580;
    const float slow = std::exp(-_speed * _speed / 8100);
    return kAxle * std::tanh(_speed / 25) + (kAir + kCreep * slow) * _speed + kPointer * std::sin(2 * kPi * _angle / kSector);
}

void WheelTurn::Run(float seconds) {
    _seconds += double(seconds);
    while (_steps < int(_seconds * kStepsASecond)) Step();
}

void WheelTurn::Step() {
    if (const float drawn = float(++_steps) * kStep / kDrawSeconds; drawn < 1) {
        _angle = -kDrawBack * (1 - std::cos(kPi * drawn)) / 2;
    } else if (_angle < _releaseAngle) {
        _speed += kPush * kStep;
        _angle += _speed * kStep;
        if (_angle >= _releaseAngle) std::tie(_angle, _speed) = std::tie(_releaseAngle, _releaseSpeed);
    } else {
        _speed -= Braking() * kStep;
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
