// Guards the road from the device's events to the game, and that a player without a display is told so.
#include "engine/platform/Variable.h"
#include "engine/ui/Input.h"
#include "engine/ui/UiButton.h"
#include "tests/engine/DrawStage.h"

namespace engine {
namespace {

struct WindowTest : DrawStage {
    template <class Change>
    bool Send(Uint32 type, Change change) {
        SDL_Event event{};
        event.type = type;
        change(event);
        SDL_PushEvent(&event);
        return window.PumpEvents();
    }
    void SendFinger(Uint32 type, SDL_FingerID finger, Vec2 pixel) {
        Send(type, [&](SDL_Event& event) {
            event.tfinger.fingerId = finger;
            event.tfinger.x = pixel.x / kSize;
            event.tfinger.y = pixel.y / kSize;
        });
    }
    void SendButton(Uint32 type, Vec2 pixel) {
        Send(type, [&](SDL_Event& event) {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = int(pixel.x);
            event.button.y = int(pixel.y);
        });
    }

    Loop loop;
    Input input;
};

struct FingerWatch : Component {
    std::vector<int> pressed;
    unsigned Taking() const override { return TakesPress; }
    void PointerDown(const PointerEvent& event) override { pressed.push_back(event.finger); }
};

TEST_F(WindowTest, MouseAndFingersTouchWhatLiesUnderThem) {
    int clicks = 0;
    auto& button = MakeImage({50, 50}, {40, 40}).Object();
    button.Add<UiButton>().onClick.push_back([&] { ++clicks; });
    auto& pad = MakeImage({-50, -50}, {40, 40}).Object().Add<FingerWatch>();

    SendButton(SDL_MOUSEBUTTONDOWN, {150, 50});
    SendButton(SDL_MOUSEBUTTONUP, {150, 50});
    EXPECT_EQ(clicks, 1);

    // The device's numbers may be anything; ours start at 0 and are used again.
    SendFinger(SDL_FINGERDOWN, 900, {50, 150});
    SendFinger(SDL_FINGERDOWN, 901, {50, 150});
    SendFinger(SDL_FINGERUP, 900, {50, 150});
    SendFinger(SDL_FINGERDOWN, 902, {50, 150});
    EXPECT_EQ(pad.pressed, (std::vector<int>{0, 1, 0}));
}

TEST_F(WindowTest, KeysTextSizePauseAndClosingArrive) {
    std::vector<Key> keys;
    input.onKey.push_back([&](Key key, char) {
        keys.push_back(key);
        return true;
    });
    for (SDL_Keycode code : {SDLK_ESCAPE, SDLK_AC_BACK, SDLK_RETURN})
        Send(SDL_KEYDOWN, [&](SDL_Event& event) { event.key.keysym.sym = code; });
    Send(SDL_KEYDOWN, [](SDL_Event& event) {
        event.key.keysym.sym = SDLK_ESCAPE;
        event.key.repeat = 1;
    });
    EXPECT_EQ(keys, (std::vector<Key>{Key::Back, Key::Back, Key::Enter})) << "a key that is held down goes back only once";

    std::string typed;
    input.onText = [&](std::string_view text) { typed += text; };
    Send(SDL_TEXTINPUT, [](SDL_Event& event) { SDL_strlcpy(event.text.text, "й", sizeof event.text.text); });
    EXPECT_EQ(typed, "й");
    EXPECT_TRUE(SDL_IsTextInputActive());
    input.onText = nullptr;
    window.PumpEvents();
    EXPECT_FALSE(SDL_IsTextInputActive());

    screen.Resize(50, 50);
    Send(SDL_WINDOWEVENT, [](SDL_Event& event) { event.window.event = SDL_WINDOWEVENT_SIZE_CHANGED; });
    EXPECT_EQ(screen.pixels, (Vec2{kSize, kSize}));

    Send(SDL_APP_WILLENTERBACKGROUND, [](SDL_Event&) {});
    EXPECT_TRUE(loop.IsPaused());
    Send(SDL_APP_DIDENTERFOREGROUND, [](SDL_Event&) {});
    EXPECT_FALSE(loop.IsPaused());

    EXPECT_TRUE(window.PumpEvents());
    EXPECT_FALSE(Send(SDL_QUIT, [](SDL_Event&) {}));
}

TEST(WindowWithoutDisplayTest, ThrowsInsteadOfPlayingUnseen) {
    const Variable driver("SDL_VIDEODRIVER", "none,offscreen");  // SDL has to do without the first, as where there is no display
    try {
        Window window({"test", 20, 20, true});
        ADD_FAILURE() << "a window that nobody can see";
    } catch (const std::runtime_error& failure) {
        EXPECT_NE(std::string(failure.what()).find("no display"), std::string::npos);
    }
}

TEST(WindowWithoutOpenGlTest, ShowsTheGameAllTheSame) {
    const Variable desktop("SDL_VIDEO_GL_DRIVER", "none"), phone("SDL_VIDEO_EGL_DRIVER", "none");
    Window window({"test", 20, 20, false});
    SDL_RendererInfo info;
    ASSERT_EQ(SDL_GetRendererInfo(window.Renderer(), &info), 0);
    EXPECT_STREQ(info.name, "software");
}

}  // namespace
}  // namespace engine
