// A value that tells its subscribers of every change.
#pragma once

#include <algorithm>
#include <utility>

#include "engine/core/Callback.h"
#include "game/framework/util/SnapshotList.h"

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
        const auto handlers = _handlers.Snapshot();
        for (const auto& handler : *handlers)
            if (handler) handler(_value);
    }

    // The handler is told the present value at once. It ends with its object.
    void Subscribe(Handler handler) {
        std::erase_if(_handlers.Change(), [](const Handler& other) { return !other; });
        _handlers.Change().push_back(handler);
        handler(_value);
    }
    void Unsubscribe(const Handler& handler) {
        std::erase_if(_handlers.Change(), [&](const Handler& other) { return other == handler; });
    }

private:
    T _value;
    SnapshotList<Handler> _handlers;
};

}  // namespace Taplo
