// Signals tell everybody who was there when they began, whatever those do meanwhile.
#include <memory>
#include <stdexcept>
#include <string>

#include <gtest/gtest.h>

#include "engine/core/Signal.h"
#include "tests/engine/LogWatch.h"

using namespace engine;

namespace {

std::string heard;

struct Listener : Tracked {
    void Hear(const char* word) { heard += word; }
    void Fail() { throw std::runtime_error("oh dear"); }
};

struct Changer : Listener {
    void Change(const char* word) {
        Hear(word);
        signal.Remove(Bind<&Changer::Change>(this));
        signal.Add(Bind<&Changer::Hear>(this));
        other.reset();
        signal.Raise("(b)");
    }
    Signal<const char*> signal;
    std::unique_ptr<Listener> other = std::make_unique<Listener>();
};

}  // namespace

TEST(Signal, HandlersMayChangeWhileItTells) {
    Changer changer;
    Listener last;
    auto& signal = changer.signal;
    signal.Add(Bind<&Changer::Change>(&changer));
    signal.Add(Bind<&Listener::Fail>(&last));
    signal.Add(Bind<&Listener::Hear>(changer.other.get()));
    signal.Add(Bind<&Listener::Hear>(&last));
    const LogWatch log;
    signal.Raise("a");
    EXPECT_EQ(heard, "a(b)(b)a") << "the new one hears only what is told after it came";
    EXPECT_EQ(log.Count("oh dear"), 2);
    EXPECT_EQ(signal.Count(), 3);
}

TEST(Signal, ForgetsThoseWhoHaveGoneWithoutAWord) {
    Signal<const char*> signal;
    for (int i = 0; i < 1000; ++i) {
        Listener gone;
        signal.Add(Bind<&Listener::Hear>(&gone));
    }
    EXPECT_LT(signal.Count(), 20);
}
