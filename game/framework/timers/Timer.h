// A named list of scheduled work, advanced once a frame by the game's time.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "game/framework/timers/TimerInfo.h"

namespace Taplo {

// Switched off (SetEnabled), it keeps its work, and the time that passes does not count.
// A callback that throws is logged and disturbs nobody else. One frame calls a callback once at most.
class Timer : public engine::Component {
public:
    explicit Timer(std::string_view name) : timerName(name) {}

    // Once, in the first frame in which more than the delay has passed.
    std::shared_ptr<TimerInfo> Delay(Seconds delay, TimerCallback<int> onDelay);
    engine::Task<> DelayTask(Seconds delay);

    // At once and then after each interval; or first when the delay is over. The callback is told how many intervals have
    // passed since its last call: 0 the first time, more than 1 after a long frame.
    std::shared_ptr<TimerInfo> Interval(Seconds interval, TimerCallback<int> callback, int count);
    std::shared_ptr<TimerInfo> Interval(Seconds interval, Seconds delay, TimerCallback<int> callback, int count);

    // Each frame, with the seconds since the last call.
    std::shared_ptr<TimerInfo> IntervalFrame(Seconds delay, TimerCallback<float> frameCallback, int count);

    int timeScale = 1;  // 0 holds this timer's work, 2 runs it twice as fast
    const std::string timerName;

    void Enabled() override { StartTiming(); }
    void LateUpdate() override;
    void Destroyed() override;

private:
    std::shared_ptr<TimerInfo> AddInfo(TimerInfo info);
    void StartTiming();
    void RemoveFinishedInfos();

    std::vector<std::shared_ptr<TimerInfo>> _infos, _finished;
    std::vector<std::shared_ptr<TimerInfo>> _spare;  // finished entries that nobody holds, to be used again
    double _lastTime = 0;
    std::int64_t _startFrame = 0;  // in this frame the clock has only been read
};

}  // namespace Taplo
