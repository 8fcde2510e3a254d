#include "game/framework/events/EventManager.h"

namespace Taplo {

void EventManager::Subscribe(std::string_view eventKey, EventHandler handler, const engine::Tracked* target,
                             std::string_view dispatcherName) {
    GetDispatcher(dispatcherName).Subscribe(eventKey, handler, target);
}
void EventManager::Subscribe(std::initializer_list<std::string_view> eventKeys, EventHandler handler,
                             const engine::Tracked* target, std::string_view dispatcherName) {
    EventDispatcher& dispatcher = GetDispatcher(dispatcherName);
    for (auto eventKey : eventKeys) dispatcher.Subscribe(eventKey, handler, target);
}
void EventManager::SubscribeAsync(std::string_view eventKey, AsyncEventHandler handler, const engine::Tracked* target,
                                  std::string_view dispatcherName) {
    GetDispatcher(dispatcherName).SubscribeAsync(eventKey, handler, target);
}
void EventManager::SubscribeAsync(std::initializer_list<std::string_view> eventKeys, AsyncEventHandler handler,
                                  const engine::Tracked* target, std::string_view dispatcherName) {
    EventDispatcher& dispatcher = GetDispatcher(dispatcherName);
    for (auto eventKey : eventKeys) dispatcher.SubscribeAsync(eventKey, handler, target);
}

void EventManager::Unsubscribe(std::string_view eventKey, const EventHandler& handler, std::string_view dispatcherName) {
    GetDispatcher(dispatcherName).Unsubscribe(eventKey, handler);
}
void EventManager::UnsubscribeAsync(std::string_view eventKey, const AsyncEventHandler& handler,
                                    std::string_view dispatcherName) {
    GetDispatcher(dispatcherName).UnsubscribeAsync(eventKey, handler);
}

void EventManager::UnregisterAllEvents(const engine::Tracked* target) {
    for (auto& [name, dispatcher] : _dispatchers) dispatcher.Unsubscribe(target);
}
void EventManager::UnregisterAllAsyncEvents(const engine::Tracked* target) {
    for (auto& [name, dispatcher] : _dispatchers) dispatcher.UnsubscribeAsync(target);
}
void EventManager::UnregisterAll(const engine::Tracked* target) {
    UnregisterAllEvents(target);
    UnregisterAllAsyncEvents(target);
}

void EventManager::PublishTo(std::string_view dispatcherName, std::string_view eventKey, const PageArgs& parameters) {
    GetDispatcher(dispatcherName).Publish(eventKey, parameters);
}
engine::Task<> EventManager::PublishToAsync(std::string_view dispatcherName, std::string_view eventKey,
                                            const PageArgs& parameters) {
    return GetDispatcher(dispatcherName).PublishAsync(eventKey, parameters);
}

EventDispatcher& EventManager::GetDispatcher(std::string_view dispatcherName) {
    if (dispatcherName.empty()) dispatcherName = _defaultDispatcherName;
    auto found = _dispatchers.find(dispatcherName);
    if (found == _dispatchers.end()) found = _dispatchers.try_emplace(std::string(dispatcherName), dispatcherName).first;
    return found->second;
}

}  // namespace Taplo
