#include "game/framework/events/EventDispatcher.h"

#include <algorithm>
#include <vector>

#include "engine/core/Log.h"

namespace Taplo {

namespace {

engine::Task<> WhenAllEnded(std::vector<engine::Task<>> tasks) {
    for (auto& task : tasks) {
        try {
            co_await task;
        } catch (const engine::TaskCancelled&) {  // the handler's object has gone; the others go on
        }
    }
}

}  // namespace

template <class Handler>
void EventDispatcher::Add(Slots<Handler>& slots, std::string_view eventKey, Handler handler, const engine::Tracked* target) {
    auto found = slots.find(eventKey);
    if (found == slots.end()) found = slots.try_emplace(std::string(eventKey)).first;
    auto& listeners = found->second.Change();
    std::erase_if(listeners, [](const auto& listener) { return !listener.handler; });
    listeners.push_back({handler, target ? target->Identity() : 0, ++_lastNumber});
}

template <class Handler>
void EventDispatcher::RemoveAction(Slots<Handler>& slots, std::string_view eventKey, const Handler& handler) {
    const auto found = slots.find(eventKey);
    if (found == slots.end()) return;
    // A destroyed object's handler may look equal to that of an object which now lies in the same place.
    const auto isIt = [&](const auto& listener) { return listener.handler && listener.handler == handler; };
    auto& listeners = found->second.Change();
    if (const auto first = std::ranges::find_if(listeners, isIt); first != listeners.end()) listeners.erase(first);
}

template <class Handler>
void EventDispatcher::RemoveTarget(Slots<Handler>& slots, const engine::Tracked* target) {
    if (!target) return;
    for (auto& [eventKey, slot] : slots)
        std::erase_if(slot.Change(), [&](const auto& listener) { return listener.target == target->Identity(); });
}

template <class Handler, class Call>
void EventDispatcher::CallAll(Slots<Handler>& slots, std::string_view eventKey, const PageArgs& parameters, Call call) {
    const auto found = slots.find(eventKey);
    if (found == slots.end()) return;
    auto& [key, slot] = *found;
    const auto listeners = slot.Snapshot();
    for (const auto& listener : *listeners) {
        if (!listener.handler) continue;
        try {
            call(listener.handler, EventMessage(_name, key, parameters));
        } catch (const std::exception& failure) {
            engine::LogError("{}", failure.what());
            std::erase_if(slot.Change(), [&](const auto& other) { return other.number == listener.number; });
        }
    }
}

void EventDispatcher::Subscribe(std::string_view eventKey, EventHandler handler, const engine::Tracked* target) {
    Add(_syncSlots, eventKey, handler, target);
}
void EventDispatcher::SubscribeAsync(std::string_view eventKey, AsyncEventHandler handler, const engine::Tracked* target) {
    Add(_asyncSlots, eventKey, handler, target);
}

void EventDispatcher::Unsubscribe(std::string_view eventKey, const EventHandler& handler) {
    RemoveAction(_syncSlots, eventKey, handler);
}
void EventDispatcher::UnsubscribeAsync(std::string_view eventKey, const AsyncEventHandler& handler) {
    RemoveAction(_asyncSlots, eventKey, handler);
}

void EventDispatcher::Unsubscribe(const engine::Tracked* target) { RemoveTarget(_syncSlots, target); }
void EventDispatcher::UnsubscribeAsync(const engine::Tracked* target) { RemoveTarget(_asyncSlots, target); }

void EventDispatcher::Publish(std::string_view eventKey, const PageArgs& parameters) {
    CallAll(_syncSlots, eventKey, parameters, [](const EventHandler& handler, const EventMessage& message) { handler(message); });
}

engine::Task<> EventDispatcher::PublishAsync(std::string_view eventKey, const PageArgs& parameters) {
    std::vector<engine::Task<>> tasks;
    CallAll(_asyncSlots, eventKey, parameters.Copy(),
            [&](const AsyncEventHandler& handler, const EventMessage& message) { tasks.push_back(handler(message)); });
    return WhenAllEnded(std::move(tasks));
}

}  // namespace Taplo
