// Guards references and handlers that must notice when their object is gone, also when its place is taken again.
#include <memory>
#include <optional>

#include <gtest/gtest.h>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "engine/core/Service.h"

using namespace engine;

namespace {

struct Button : Tracked {
    int clicks = 0;
    void Click(int times) { clicks += times; }
    void Reset(int) { clicks = 0; }
};

struct Weather : Service<Weather> {};

}  // namespace

TEST(Ref, ReadsAsEmptyOnceItsObjectIsGone) {
    auto storage = std::make_optional<Button>();
    const Ref<Button> button = *storage;
    const Ref<Tracked> base = button;
    EXPECT_EQ(button, &*storage);
    EXPECT_TRUE(base);
    const auto identity = storage->Identity();
    storage.reset();
    EXPECT_FALSE(button);
    EXPECT_EQ(base, nullptr);
    storage.emplace();  // the same address and the same slot
    EXPECT_FALSE(button);
    EXPECT_FALSE(base);
    EXPECT_NE(storage->Identity(), identity);
}

TEST(Ref, ACopyIsAnotherObject) {
    Button first;
    const Ref<Button> ref = first;
    Button second = first;
    EXPECT_NE(first.Identity(), second.Identity());
    second = first;
    EXPECT_NE(first.Identity(), second.Identity());
    EXPECT_EQ(ref, &first);
}

TEST(Callback, CallsComparesAndNoticesTheEnd) {
    auto button = std::make_unique<Button>();
    const Callback<void(int)> click = Bind<&Button::Click>(button.get());
    click(2);
    EXPECT_EQ(button->clicks, 2);
    EXPECT_EQ(click, (Callback<void(int)>(Bind<&Button::Click>(button.get()))));
    EXPECT_FALSE(click == (Callback<void(int)>(Bind<&Button::Reset>(button.get()))));
    EXPECT_TRUE(click);
    button.reset();
    EXPECT_FALSE(click);
    EXPECT_FALSE(click.IsEmpty());
    EXPECT_TRUE(Callback<void(int)>().IsEmpty());
}

TEST(Service, TheInnermostOneIsFound) {
    EXPECT_EQ(Weather::Find(), nullptr);
    Weather outer;
    {
        Weather inner;
        EXPECT_EQ(&The<Weather>(), &inner);
    }
    EXPECT_EQ(&The<Weather>(), &outer);
}
