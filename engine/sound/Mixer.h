// Adds up all that is to be heard. A loudspeaker takes it from here, on a thread of its own. Simulated games have none.
#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/core/Service.h"
#include "engine/sound/AudioClip.h"

namespace engine {

class Mixer : public Service<Mixer> {
public:
    Mixer();
    ~Mixer();

    // --- For audio sources. What is over is forgotten: its number does nothing any more. ---
    int Play(AssetPtr<AudioClip> clip, float volume, float pitch, bool loops, double from);  // from so many seconds on
    void Stop(int voice);
    void SetPaused(int voice, bool paused);
    void SetVolume(int voice, float volume);  // 0 to 1

    void Hold(bool isHeld);  // everything, while the game is in the background
    // Whether there is a loudspeaker. While there is none, what loops waits for it, and all else would come too late.
    void SetHeard(bool isHeard);

    void Mix(std::span<SoundFrame> next);  // the loudspeaker's thread

private:
    class Voice;
    Voice* Numbered(int number);

    std::mutex _lock;  // of these; nobody keeps it while there is much to do, so the game never waits
    std::vector<std::shared_ptr<Voice>> _voices;
    int _last = 0;  // number
    bool _isHeld = false;
    bool _isHeard = true;

    std::vector<std::shared_ptr<Voice>> _sounding;  // those that Mix adds up
    std::vector<float> _sum;
};

}  // namespace engine
