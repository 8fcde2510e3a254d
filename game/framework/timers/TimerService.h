// Deferred and repeating work by the game's time. Features reach it through Dador.
#pragma once

#include <memory>
#include <string_view>

#include "engine/scene/SceneObject.h"
#include "game/framework/core/Singleton.h"
#include "game/framework/timers/Timer.h"
#include "game/framework/util/TextMap.h"

namespace Taplo {

class TimerService : public Singleton<TimerService> {
public:
    static constexpr std::string_view DefaultTimerName = "default";

    ~TimerService() override;
    void OnInit() override;

    // The object that carries all timers.
    engine::SceneObject& Host() const { return *_host; }

    Timer& GetTimer(std::string_view timerName = DefaultTimerName);  // made on first use
    void RemoveTimer(std::string_view timerName);  // what it has to do is still done; the name stands for a new timer from now on

    // As the timer's own operations.
    std::shared_ptr<TimerInfo> DelayCall(Seconds delay, TimerCallback<int> callback,
                                         std::string_view timerName = DefaultTimerName);
    engine::Task<> DelayTask(Seconds delay, std::string_view timerName = DefaultTimerName);
    std::shared_ptr<TimerInfo> Interval(Seconds interval, TimerCallback<int> callback, int count,
                                        std::string_view timerName = DefaultTimerName);
    std::shared_ptr<TimerInfo> Interval(Seconds interval, Seconds delay, TimerCallback<int> callback, int count,
                                        std::string_view timerName = DefaultTimerName);
    std::shared_ptr<TimerInfo> IntervalFrame(Seconds delay, TimerCallback<float> frameCallback, int count,
                                             std::string_view timerName = DefaultTimerName);

private:
    engine::Ref<engine::SceneObject> _host;
    TextMap<engine::Ref<Timer>> _timers;
};

}  // namespace Taplo
