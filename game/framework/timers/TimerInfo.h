// One scheduled piece of work: a delayed call, an interval or a call each frame.
#pragma once

#include <chrono>
#include <concepts>
#include <functional>

#include "engine/core/Callback.h"

namespace Taplo {

// Plain seconds or a duration of std::chrono.
struct Seconds {
    Seconds(float seconds) : value(seconds) {}
    template <class Number, class Unit>
    Seconds(std::chrono::duration<Number, Unit> span) : value(std::chrono::duration<float>(span).count()) {}

    float value;
};

// What a timer calls: a handler made with Bind, which ends with its object, or a function. Either may leave the number out.
template <class Number>
class TimerCallback {
public:
    TimerCallback() = default;
    template <auto Method, class T>
    TimerCallback(engine::Bound<Method, T> handler) : _handler(handler) {}
    template <std::invocable<Number> Function>
    TimerCallback(Function function) : _function(std::move(function)) {}
    template <std::invocable Function>
    TimerCallback(Function function) : _function([function = std::move(function)](Number) mutable { function(); }) {}

    void operator()(Number number) const { _function ? _function(number) : _handler(number); }
    explicit operator bool() const { return _function || _handler; }
    bool IsGone() const { return !_handler.IsEmpty() && !_handler; }  // its object has been destroyed

private:
    engine::Callback<void(Number)> _handler;
    std::function<void(Number)> _function;
};

// Whoever scheduled the work may keep its entry to cancel it.
class TimerInfo {
public:
    TimerInfo() = default;  // finished
    // A negative delay means none at all. A negative count means for ever.
    TimerInfo(float interval, float delay, TimerCallback<int> callback, int count);
    TimerInfo(float delay, TimerCallback<float> frameCallback, int count);

    void Tick(float deltaTime);
    void Dispose() { _isFinished = true; }  // it is not called again
    bool IsFinished() const { return _isFinished; }

private:
    float _elapsed = 0;  // since the start or the last firing; below 0 after a catch-up that was rounded up
    int _count = 0;      // firings left
    TimerCallback<int> _callback;
    TimerCallback<float> _frameCallback;
    float _interval = 0;  // -1 calls each frame
    float _delay = 0;     // -1 once it is over
    bool _isFinished = true;
};

}  // namespace Taplo
