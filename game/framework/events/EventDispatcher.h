// One channel of the event bus: for every event key, the handlers in the order in which they were added.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Task.h"
#include "game/framework/events/EventMessage.h"
#include "game/framework/util/SnapshotList.h"
#include "game/framework/util/TextMap.h"

namespace Taplo {

// Given with Bind<&FlyGiftMgr::Open>(this). A handler that has no use for the message may leave it out.
using EventHandler = engine::Callback<void(const EventMessage&)>;
// Its message stays valid until its task has ended.
using AsyncEventHandler = engine::Callback<engine::Task<>(EventMessage)>;

// A publication calls everyone who was subscribed when it began, also those who are taken off meanwhile. Handlers of
// destroyed objects are left out and forgotten. One that throws is logged and taken off.
class EventDispatcher {
public:
    explicit EventDispatcher(std::string_view name) : _name(name) {}

    const std::string& Name() const { return _name; }

    void Subscribe(std::string_view eventKey, EventHandler handler, const engine::Tracked* target = nullptr);
    void SubscribeAsync(std::string_view eventKey, AsyncEventHandler handler, const engine::Tracked* target = nullptr);

    // Takes off the first equal handler.
    void Unsubscribe(std::string_view eventKey, const EventHandler& handler);
    void UnsubscribeAsync(std::string_view eventKey, const AsyncEventHandler& handler);

    // Takes off everything that was added for the owner.
    void Unsubscribe(const engine::Tracked* target);
    void UnsubscribeAsync(const engine::Tracked* target);

    void Publish(std::string_view eventKey, const PageArgs& parameters);
    // Completes when every handler's task has.
    engine::Task<> PublishAsync(std::string_view eventKey, const PageArgs& parameters);

private:
    template <class Handler>
    struct EventListener {
        Handler handler;
        std::uint64_t target;  // the owner's identity, 0 without one
        std::uint64_t number;  // tells equal handlers apart
    };
    template <class Handler>
    using EventSlot = SnapshotList<EventListener<Handler>>;
    template <class Handler>
    using Slots = TextMap<EventSlot<Handler>>;

    template <class Handler>
    void Add(Slots<Handler>& slots, std::string_view eventKey, Handler handler, const engine::Tracked* target);
    template <class Handler>
    static void RemoveAction(Slots<Handler>& slots, std::string_view eventKey, const Handler& handler);
    template <class Handler>
    static void RemoveTarget(Slots<Handler>& slots, const engine::Tracked* target);
    template <class Handler, class Call>
    void CallAll(Slots<Handler>& slots, std::string_view eventKey, const PageArgs& parameters, Call call);

    std::string _name;
    Slots<EventHandler> _syncSlots;
    Slots<AsyncEventHandler> _asyncSlots;
    std::uint64_t _lastNumber = 0;
};

}  // namespace Taplo
