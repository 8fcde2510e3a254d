// The event bus: features announce a change under a key, and whoever subscribed to the key is called.
#pragma once

#include <initializer_list>
#include <string_view>

#include "game/framework/core/Singleton.h"
#include "game/framework/events/EventDispatcher.h"

namespace Taplo {

// Features reach it through Dador. An empty channel name stands for the default channel. Handlers added with Subscribe
// hear only Publish, those added with SubscribeAsync only PublishAsync.
class EventManager : public Singleton<EventManager> {
public:
    void OnInit() override {}

    void Subscribe(std::string_view eventKey, EventHandler handler, const engine::Tracked* target = nullptr,
                   std::string_view dispatcherName = {});
    void Subscribe(std::initializer_list<std::string_view> eventKeys, EventHandler handler,
                   const engine::Tracked* target = nullptr, std::string_view dispatcherName = {});
    void SubscribeAsync(std::string_view eventKey, AsyncEventHandler handler, const engine::Tracked* target = nullptr,
                        std::string_view dispatcherName = {});
    void SubscribeAsync(std::initializer_list<std::string_view> eventKeys, AsyncEventHandler handler,
                        const engine::Tracked* target = nullptr, std::string_view dispatcherName = {});

    // Takes off one handler: the first that is equal.
    void Unsubscribe(std::string_view eventKey, const EventHandler& handler, std::string_view dispatcherName = {});
    void UnsubscribeAsync(std::string_view eventKey, const AsyncEventHandler& handler, std::string_view dispatcherName = {});

    // Takes off what was added for this owner, on every channel.
    void UnregisterAllEvents(const engine::Tracked* target);
    void UnregisterAllAsyncEvents(const engine::Tracked* target);
    void UnregisterAll(const engine::Tracked* target);

    void Publish(std::string_view eventKey, const PageArgs& parameters = {}) { PublishTo({}, eventKey, parameters); }
    void PublishTo(std::string_view dispatcherName, std::string_view eventKey, const PageArgs& parameters = {});
    engine::Task<> PublishAsync(std::string_view eventKey, const PageArgs& parameters = {}) {
        return PublishToAsync({}, eventKey, parameters);
    }
    engine::Task<> PublishToAsync(std::string_view dispatcherName, std::string_view eventKey, const PageArgs& parameters = {});

    // Made on first use and never removed.
    EventDispatcher& GetDispatcher(std::string_view dispatcherName);
    EventDispatcher& GetDefaultDispatcher() { return GetDispatcher({}); }
    const TextMap<EventDispatcher>& GetDispatchers() const { return _dispatchers; }

private:
    TextMap<EventDispatcher> _dispatchers;
    static constexpr std::string_view _defaultDispatcherName = "Default";
};

}  // namespace Taplo
