// One frame after the other. The window calls Step as often as it shows a picture; tests as often as they like.
#pragma once

#include <chrono>
#include <functional>

#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "engine/loop/Task.h"

namespace engine {

// A frame: clock, answers (network, workers), PreUpdate, new components start, fixed steps, updates, Update tasks,
// tweens, late updates, LateUpdate tasks, EndOfFrame tasks, destruction, the start of what came into being, saving.
class Loop : public Service<Loop> {
public:
    void Step(float seconds);
    // Steps until the condition holds or the time is up (unscaled seconds). True when it holds. Loads take no time.
    bool StepUntil(const std::function<bool()>& condition, float atMost = 60, float seconds = 1.0f / 60);
    // Steps until the task has ended. Throws what it failed with.
    template <class T>
    T Await(const Task<T>& task) {
        StepUntil([&] { return !task.IsPending(); });
        return task.Get();
    }
    // Without a window: lets pending loads finish first, so that they take no game time.
    void WaitForLoads();

    // Large things that can wait share the frames' time, so that no frame takes much longer than others. Whether the frame under
    // way has so much of it left; then it is taken. Each frame has it for one thing, and for all of them where no player watches.
    static bool TakeTime(std::chrono::microseconds time);
    // Says how much longer than that it was: then nothing else large comes in the same frame.
    static void TakeMoreTime(std::chrono::microseconds time);

    Signal<bool> onPause;  // true when the game goes to the background
    Signal<> onQuit;
    void SetPaused(bool paused);  // saves what is left to save
    bool IsPaused() const { return _isPaused; }
    void Quit();  // tells everybody and saves
    bool IsQuitting() const { return _isQuitting; }

    static constexpr float kFixedStep = 0.02f;
    float SinceFixedStep() const { return _fixedRest; }  // game time that the next one still has to make up for

private:
    float _fixedRest = 0;
    std::chrono::microseconds _taken{};
    bool _isPaused = false;
    bool _isQuitting = false;
};

// Waits for the frame that has so much time left, and takes it.
inline auto TimeFor(std::chrono::microseconds time) {
    return Until([time] { return Loop::TakeTime(time); }, Phase::PreUpdate);
}

}  // namespace engine
