// A sound as an asset: "AudioClips/Game/button" is the file AudioClips/Game/button.ogg (Ogg Vorbis).
#pragma once

#include <memory>

#include <SDL_mixer.h>

#include "engine/assets/Asset.h"

namespace engine {

class Assets;

// Without a loudspeaker (see Sound) a clip is its length alone.
struct AudioClip : Asset {
    float seconds = 0;
    std::shared_ptr<Mix_Chunk> samples;  // of a short one
    std::shared_ptr<Mix_Music> stream;   // of a long one, which is decoded while it plays

    bool IsLong() const { return seconds > 15; }  // so much takes 2.6 MB when it is decoded
};

void RegisterSounds(Assets& assets);

}  // namespace engine
