#include "game/framework/timers/TimerService.h"

#include <utility>

namespace Taplo {

TimerService::~TimerService() {
    if (_host) _host->Destroy();
}

void TimerService::OnInit() {
    _host = engine::SceneObject::Create("Dador.TimerManager");
    _host->SurviveSceneLoads();
}

Timer& TimerService::GetTimer(std::string_view timerName) {
    const auto found = _timers.find(timerName);
    if (found != _timers.end()) return *found->second;
    return *_timers.try_emplace(std::string(timerName), _host->Add<Timer>(timerName)).first->second;
}

void TimerService::RemoveTimer(std::string_view timerName) {
    if (const auto found = _timers.find(timerName); found != _timers.end()) _timers.erase(found);
}

std::shared_ptr<TimerInfo> TimerService::DelayCall(Seconds delay, TimerCallback<int> callback, std::string_view timerName) {
    return GetTimer(timerName).Delay(delay, std::move(callback));
}

engine::Task<> TimerService::DelayTask(Seconds delay, std::string_view timerName) { return GetTimer(timerName).DelayTask(delay); }

std::shared_ptr<TimerInfo> TimerService::Interval(Seconds interval, TimerCallback<int> callback, int count,
                                                  std::string_view timerName) {
    return GetTimer(timerName).Interval(interval, std::move(callback), count);
}

std::shared_ptr<TimerInfo> TimerService::Interval(Seconds interval, Seconds delay, TimerCallback<int> callback, int count,
                                                  std::string_view timerName) {
    return GetTimer(timerName).Interval(interval, delay, std::move(callback), count);
}

std::shared_ptr<TimerInfo> TimerService::IntervalFrame(Seconds delay, TimerCallback<float> frameCallback, int count,
                                                       std::string_view timerName) {
    return GetTimer(timerName).IntervalFrame(delay, std::move(frameCallback), count);
}

}  // namespace Taplo
