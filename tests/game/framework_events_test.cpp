// The event bus: who hears what, in which order, and what happens to those who fail or vanish meanwhile.
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "game/framework/events/EventKeys.h"
#include "game/framework/events/EventManager.h"
#include "tests/engine/AllocationCounter.h"
#include "tests/engine/LogWatch.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;
using engine::Bind;
using engine::Task;

namespace {

std::string heard;  // the names of those who were called

struct Listener : engine::Tracked {
    explicit Listener(std::string name) : name(std::move(name)) {}

    void Hear() { heard += name; }
    void HearChannel(const EventMessage& message) { heard += name + ":" + std::string(message.dispatcherName) + " "; }
    void HearNumber(const EventMessage& message) {
        heard += name + std::to_string(message.Get<int>(0)) + " ";
        message.Objects()[0] = message.Get<int>(0) + 1;
    }
    void Fail() {
        Hear();
        throw std::runtime_error("oh dear");
    }
    Task<> HearLater(EventMessage message) {
        const std::string value(message.Get<std::string_view>(0));
        co_await engine::Delay(1);
        heard += name + value + std::string(message.Get<std::string_view>(0)) + " ";
    }
    Task<> FailLater() {
        co_await engine::Delay(1);
        throw std::runtime_error("too late");
    }
    std::string name;
};

struct EventBus : testing::Test {
    EventBus() { heard.clear(); }
    EventManager events;
    Listener a{"a"}, b{"b"}, c{"c"};
};

}  // namespace

TEST_F(EventBus, CallsInOrderOfSubscriptionAndTakesOffOneAtATime) {
    events.Subscribe("key", Bind<&Listener::Hear>(&a));
    events.Subscribe({"other", "key"}, Bind<&Listener::Hear>(&b));
    events.Subscribe("key", Bind<&Listener::Hear>(&a));
    events.Publish("key");
    EXPECT_EQ(heard, "aba");
    events.Unsubscribe("key", Bind<&Listener::Hear>(&a));
    events.Unsubscribe("key", Bind<&Listener::Hear>(&c));
    events.Publish("key");
    EXPECT_EQ(heard, "ababa");
    events.Publish("nobody");
    events.Publish("other");
    EXPECT_EQ(heard, "ababab");
}

TEST_F(EventBus, ChannelsKeepApart) {
    for (const char* name : {"", "Default"}) events.Subscribe("key", Bind<&Listener::HearChannel>(&a), nullptr, name);
    events.Subscribe("key", Bind<&Listener::HearChannel>(&b), nullptr, "Board");
    events.Publish("key");
    EXPECT_EQ(heard, "a:Default a:Default ");
    events.PublishTo("Board", "key");
    EXPECT_EQ(heard, "a:Default a:Default b:Board ");
    events.Unsubscribe("key", Bind<&Listener::HearChannel>(&a), "New");
    EXPECT_EQ(events.GetDispatchers().size(), 3u);
}

TEST_F(EventBus, AllListenersShareTheValues) {
    for (auto* listener : {&a, &b, &c}) events.Subscribe("key", Bind<&Listener::HearNumber>(listener));
    Arg values[] = {1};
    events.Publish("key", PageArgs(values));
    EXPECT_EQ(heard, "a1 b2 c3 ");
}

TEST_F(EventBus, APublicationReachesThoseWhoWereThereWhenItBegan) {
    struct Changer : Listener {
        using Listener::Listener;
        void Change() {
            Hear();
            events->Unsubscribe("key", Bind<&Listener::Hear>(last));
            events->Subscribe("key", Bind<&Listener::Hear>(added));
            if (heard.size() < 3) events->Publish("inner");
        }
        EventManager* events;
        Listener *last, *added;
    } changer("x");
    changer.events = &events;
    changer.last = &b;
    changer.added = &c;
    events.Subscribe("key", Bind<&Changer::Change>(&changer));
    events.Subscribe("key", Bind<&Listener::Hear>(&b));
    events.Subscribe("inner", Bind<&Listener::Hear>(&a));
    events.Publish("key");
    EXPECT_EQ(heard, "xab");
    heard = "...";
    events.Publish("key");
    EXPECT_EQ(heard, "...xc");
}

TEST_F(EventBus, OneThatFailsIsLoggedAndTakenOffAlone) {
    struct Remover : Listener {
        using Listener::Listener;
        void Remove() { events->Unsubscribe("key", Bind<&Listener::Hear>(other)); }
        EventManager* events;
        Listener* other;
    } remover("r");
    remover.events = &events;
    remover.other = &a;
    events.Subscribe("key", Bind<&Remover::Remove>(&remover));  // moves everybody's position
    events.Subscribe("key", Bind<&Listener::Hear>(&a));
    events.Subscribe("key", Bind<&Listener::Fail>(&b));
    events.Subscribe("key", Bind<&Listener::Hear>(&c));
    LogWatch log;
    events.Publish("key");
    EXPECT_EQ(heard, "abc");
    EXPECT_EQ(log.lines, std::vector<std::string>{"oh dear"});
    events.Publish("key");
    EXPECT_EQ(heard, "abcc");
}

TEST_F(EventBus, DestroyedObjectsAreForgottenAndNeverTakenForTheirSuccessors) {
    auto room = std::make_unique<std::optional<Listener>>(std::in_place, "old");
    events.Subscribe("key", Bind<&Listener::Hear>(&**room));
    room->emplace("new");  // in the same place
    LogWatch log;
    events.Publish("key");
    EXPECT_EQ(heard, "");
    events.Subscribe("key", Bind<&Listener::Hear>(&**room));
    events.Publish("key");
    EXPECT_EQ(heard, "new");
    events.Unsubscribe("key", Bind<&Listener::Hear>(&**room));
    events.Publish("key");
    EXPECT_EQ(heard, "new");
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(EventBus, OwnersLoseTheirOwnListenersOnly) {
    FrameworkStage stage;
    const auto publish = [&] {
        heard.clear();
        events.Publish("key");
        events.PublishTo("Board", "key");
        const Task<> later = events.PublishAsync("key");
        stage.Run(2);
        EXPECT_TRUE(later.IsDone());
        return heard;
    };
    events.Subscribe("key", Bind<&Listener::Hear>(&a), &a);
    events.Subscribe("key", Bind<&Listener::Hear>(&a), &a, "Board");
    events.Subscribe("key", Bind<&Listener::Hear>(&b), &b);
    events.Subscribe("key", Bind<&Listener::Hear>(&c));
    events.SubscribeAsync("key", Bind<&Listener::HearLater>(&a), &a);
    events.SubscribeAsync("key", Bind<&Listener::HearLater>(&b), &b);
    events.UnregisterAll(nullptr);
    EXPECT_EQ(publish(), "abcaa b ");
    events.UnregisterAllEvents(&a);
    EXPECT_EQ(publish(), "bca b ");
    events.UnregisterAll(&a);
    EXPECT_EQ(publish(), "bcb ");
    events.UnregisterAllAsyncEvents(&b);
    EXPECT_EQ(publish(), "bc");
}

TEST_F(EventBus, AsynchronousListenersRunSideBySideAndKeepTheirValues) {
    FrameworkStage stage;
    EXPECT_TRUE(events.PublishAsync("key").IsDone());
    auto gone = std::make_unique<Listener>("gone");
    events.SubscribeAsync("key", Bind<&Listener::HearLater>(&a));
    events.SubscribeAsync("key", Bind<&Listener::HearLater>(gone.get()));
    events.SubscribeAsync("key", Bind<&Listener::HearLater>(&b));
    events.Publish("key");
    const Task<> all = events.PublishAsync("key", PageArgs::Of("!"));
    gone.reset();  // ends with its object and holds nobody up
    stage.Run(0.9);
    EXPECT_TRUE(all.IsPending());
    stage.Run(0.3);
    EXPECT_TRUE(all.IsDone());
    EXPECT_EQ(heard, "a!! b!! ");

    events.SubscribeAsync("key", Bind<&Listener::FailLater>(&c));
    const Task<> failing = events.PublishAsync("key");
    stage.Run(1.2);
    EXPECT_TRUE(failing.IsFailed());
    EXPECT_THROW(failing.Get(), std::runtime_error);
}

TEST_F(EventBus, PublishingAllocatesNothing) {
    struct Nester : engine::Tracked {
        void Publish(const EventMessage& message) {
            Arg values[] = {message.Get<int>(0) + 1};
            events->Publish(EventKeys::EventEliminateCorrespondingCount, PageArgs(values));
        }
        void Add(const EventMessage& message) { sum += message.Get<int>(0); }
        EventManager* events;
        int sum = 0;
    } nester;
    nester.events = &events;
    events.Subscribe(EventKeys::EventPassCorrespondingLevel, Bind<&Nester::Publish>(&nester));
    events.Subscribe(EventKeys::EventEliminateCorrespondingCount, Bind<&Nester::Add>(&nester));
    AllocationCounter allocations;
    Arg values[] = {1, &nester, "BR"};
    for (int i = 0; i < 3; ++i) events.Publish("EventPassCorrespondingLevel", PageArgs(values));
    EXPECT_EQ(allocations.Count(), 0);
    EXPECT_EQ(nester.sum, 6);
}
