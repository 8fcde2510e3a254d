// Tells everybody who wants to hear of something. Handlers may add and remove others, and themselves, while it tells.
//
//     Signal<int> onScore;
//     onScore.Add(Bind<&Panel::Show>(this));
//     onScore.Raise(12);
#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Callback.h"

namespace engine {

template <class... Args>
class Signal {
public:
    using Handler = engine::Callback<void(Args...)>;

    void Add(Handler handler) { _handlers.push_back(handler); }
    void Remove(const Handler& handler) {
        const auto found = std::ranges::find(_handlers, handler);
        if (found == _handlers.end()) return;
        if (_raises == 0)
            _handlers.erase(found);
        else
            *found = {};  // it goes when nobody is being told any more
    }

    // In the order in which they were added; those who come meanwhile hear the next one.
    void Raise(Args... args) {
        ++_raises;
        for (std::size_t i = 0, count = _handlers.size(); i < count; ++i)
            if (const Handler handler = _handlers[i]) handler(args...);
        if (--_raises == 0) std::erase_if(_handlers, [](const Handler& handler) { return !handler; });
    }

    int Count() const { return int(_handlers.size()); }

private:
    std::vector<Handler> _handlers;
    int _raises = 0;
};

}  // namespace engine
