// A sound as an asset: "AudioClips/Game/button" is the file AudioClips/Game/button.ogg (Ogg Vorbis).
#pragma once

#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/sound/VorbisFile.h"

namespace engine {

class Assets;

// What is short is kept ready, since it is heard often. What is longer is decoded while it plays: so it starts as soon, and
// takes next to no memory.
struct AudioClip : Asset {
    static constexpr float kShort = 1;  // second; takes 0.2 MB

    float seconds = 0;
    std::vector<SoundFrame> frames;  // of a short one, where it can be heard
    std::string file;
};

void RegisterSounds(Assets& assets);

}  // namespace engine
