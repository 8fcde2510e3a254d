// A value that tells its subscribers of every change.
#pragma once

#include <utility>

#include "engine/core/Signal.h"

namespace Taplo {

template <class T>
class ReactiveValue {
public:
    using Handler = engine::Callback<void(const T&)>;

    explicit ReactiveValue(T value) : _value(std::move(value)) {}

    const T& Get() const { return _value; }
    void Set(T value) {
        if (value == _value) return;
        _value = std::move(value);
        _changed.Raise(_value);
    }

    // The handler is told the present value at once. It ends with its object.
    void Subscribe(Handler handler) {
        _changed.Add(handler);
        handler(_value);
    }
    void Unsubscribe(const Handler& handler) { _changed.Remove(handler); }

private:
    T _value;
    engine::Signal<const T&> _changed;
};

}  // namespace Taplo
