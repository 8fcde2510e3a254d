#include "game/framework/timers/TimerInfo.h"

#include <algorithm>
#include <cmath>

namespace Taplo {

TimerInfo::TimerInfo(float interval, float delay, TimerCallback<int> callback, int count)
    : _count(count), _callback(std::move(callback)), _interval(interval), _delay(delay), _isFinished(count == 0) {}

TimerInfo::TimerInfo(float delay, TimerCallback<float> frameCallback, int count)
    : _count(count), _frameCallback(std::move(frameCallback)), _interval(-1), _delay(delay), _isFinished(count == 0) {}

void TimerInfo::Tick(float deltaTime) {
    if (_callback.IsGone() || _frameCallback.IsGone()) Dispose();
    if (_isFinished) return;
    _elapsed += deltaTime;

    if (_delay >= 0) {
        if (_elapsed <= _delay) return;
        _elapsed -= _delay;
        _delay = -1;
        if (_interval >= 0) {
            if (_count > 0) _isFinished = --_count == 0;
            if (_callback) _callback(0);
            return;
        }
    }

    if (_interval < 0) {
        _frameCallback(_elapsed);  // one that throws is called again with the longer time
        _elapsed = 0;
        if (_count > 0 && --_count == 0) _isFinished = true;
    } else if (_elapsed > _interval) {
        int covered = _interval > 0 ? int(std::nearbyint(_elapsed / _interval)) : 1;
        if (_count > 0) {
            covered = std::min(covered, _count);
            _count -= covered;
            _isFinished = _count == 0;
        }
        _elapsed -= _interval * float(covered);
        if (_callback) _callback(covered);
    }
}

}  // namespace Taplo
