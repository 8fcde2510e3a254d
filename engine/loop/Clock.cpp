#include "engine/loop/Clock.h"

#include <chrono>

namespace engine {

Clock::Clock() : _followsDevice(true) {}

Clock::Clock(double unixSeconds) : _calendar(unixSeconds), _followsDevice(false) {}

void Clock::Step(float seconds) {
    _unscaledDelta = seconds;
    _delta = seconds * timeScale;
    _unscaledTime += seconds;
    _time += _delta;
    _calendar += seconds;
    ++_frame;
}

double Clock::UnixSeconds() const {
    if (!_followsDevice) return _calendar;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Clock::SetUnixSeconds(double seconds) { _calendar = seconds; }

}  // namespace engine
