// Plays what the mixer adds up. Headsets are pulled out and sound servers start anew, so a thread of its own opens the device
// again as soon as there is one: the game neither waits nor notices, and its music goes on where it was.
#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

#include "engine/sound/Mixer.h"

union SDL_Event;

namespace engine {

class Loudspeaker {
public:
    Loudspeaker();
    ~Loudspeaker();

    // From now on it looks for a device. One that hangs ends the program in the destructor, so whatever may keep the game from
    // starting comes before: the player would never read why.
    void Start();

    Mixer mixer;

private:
    void Serve(const std::stop_token& end);
    bool Open();
    void Close();
    static int Hear(void* self, SDL_Event* event);

    std::string _driver;  // of the sound system in use, once there was one
    unsigned _device = 0;
    bool _isMissed = false;
    bool _isServing = false;

    std::mutex _lock;
    std::condition_variable_any _change;
    std::jthread _thread;
};

}  // namespace engine
