#include "engine/sound/Loudspeaker.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <utility>

#include <SDL.h>

#include "engine/core/Log.h"
#include "engine/platform/Device.h"

namespace engine {

// SDL counts who uses its parts, but not for several threads at once. So the thread starts and ends the sound system uncounted,
// and the events that it needs are started here.
Loudspeaker::Loudspeaker() {
    mixer.SetHeard(false);
    device::SearchForSoundInSilence();
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    SDL_AddEventWatch(&Loudspeaker::Hear, this);
}

void Loudspeaker::Start() {
    _isServing = true;
    _thread = std::jthread([this](const std::stop_token& end) {
        Serve(end);
        SDL_TLSCleanup();
        const std::lock_guard guard(_lock);
        _isServing = false;
        _change.notify_all();
    });
}

// A sound server that hangs holds our thread for ever. The game would stay, without a window and deaf to signals, so it ends
// here: all that is to be saved has been, by those that were made later.
Loudspeaker::~Loudspeaker() {
    constexpr std::chrono::seconds kPatience{5};
    _thread.request_stop();
    {
        std::unique_lock guard(_lock);
        if (!_change.wait_for(guard, kPatience, [this] { return !_isServing; })) std::_Exit(EXIT_SUCCESS);
    }
    if (_thread.joinable()) _thread.join();
    SDL_DelEventWatch(&Loudspeaker::Hear, this);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

void Loudspeaker::Serve(const std::stop_token& end) {
    constexpr std::chrono::seconds kShortest{1}, kLongest{16};
    std::chrono::seconds untilNextTry = kShortest;
    const auto hasGone = [this] { return SDL_GetAudioDeviceStatus(_device) == SDL_AUDIO_STOPPED; };
    while (!end.stop_requested()) {
        const bool isOpen = Open();
        mixer.SetHeard(isOpen);
        std::unique_lock guard(_lock);
        if (isOpen) _change.wait(guard, end, hasGone);
        guard.unlock();
        mixer.SetHeard(false);
        Close();
        guard.lock();
        if (isOpen) untilNextTry = kShortest;
        _change.wait_for(guard, end, untilNextTry, [] { return false; });
        untilNextTry = std::min(2 * untilNextTry, kLongest);
    }
}

bool Loudspeaker::Open() {
    // The same sound system as before: another one might take the device away from a server that starts anew.
    if (SDL_AudioInit(_driver.empty() ? nullptr : _driver.c_str()) == 0) {
        SDL_AudioSpec wanted{};
        wanted.freq = kSoundRate;
        wanted.format = AUDIO_S16SYS;
        wanted.channels = 2;
        wanted.samples = 1024;  // 23 ms
        wanted.userdata = &mixer;
        wanted.callback = [](void* mixer, Uint8* bytes, int size) {
            static_cast<Mixer*>(mixer)->Mix({reinterpret_cast<SoundFrame*>(bytes), std::size_t(size) / sizeof(SoundFrame)});
        };
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    }
    if (std::exchange(_isMissed, _device == 0) != (_device == 0))
        _device == 0 ? LogWarning("there is no sound for now: {}", SDL_GetError()) : LogInfo("there is sound again");
    if (_device == 0) return false;
    _driver = SDL_GetCurrentAudioDriver();
    SDL_PauseAudioDevice(_device, 0);
    return true;
}

void Loudspeaker::Close() {
    if (_device != 0) SDL_CloseAudioDevice(std::exchange(_device, 0));
    SDL_AudioQuit();
}

// Whichever thread notices that a device has gone.
int Loudspeaker::Hear(void* self, SDL_Event* event) {
    if (event->type != SDL_AUDIODEVICEREMOVED) return 0;
    auto& speaker = *static_cast<Loudspeaker*>(self);
    const std::lock_guard guard(speaker._lock);
    speaker._change.notify_all();
    return 0;
}

}  // namespace engine
