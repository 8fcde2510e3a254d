// The loudspeaker. Where there is no sound device, and in simulated games, nothing is heard and all else stays the same.
#pragma once

#include <memory>
#include <vector>

#include "engine/core/Service.h"

struct Mix_Chunk;

namespace engine {

struct AudioClip;

class Sound : public Service<Sound> {
public:
    explicit Sound(bool isAudible);
    ~Sound();

    // Null when nothing can be heard.
    static Sound* FindAudible() {
        Sound* sound = Find();
        return sound && sound->_isAudible ? sound : nullptr;
    }
    void SetPaused(bool paused);  // holds everything while the game is in the background

    // --- For audio sources, each of which has a channel ---
    int OpenChannel();
    void CloseChannel(int channel);
    // Of all long clips only the one started last is heard.
    void Play(int channel, const AudioClip& clip, float volume, float pitch, bool loops, double from = 0);
    void Stop(int channel);
    void Pause(int channel);
    void Resume(int channel);
    void SetVolume(int channel, float volume);  // 0 to 1

private:
    bool Open();
    void Close();
    struct Channel {
        bool isOpen = false;
        bool isHeld = false;                 // by SetPaused
        std::shared_ptr<Mix_Chunk> samples;  // what it plays
    };
    bool IsStream(int channel) const { return channel == _streaming; }

    bool _isAudible;
    std::vector<Channel> _channels;
    int _streaming = -1;  // the channel whose long clip is heard
};

}  // namespace engine
