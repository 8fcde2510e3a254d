// What there is to hear at this moment, without a loudspeaker.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"

// What plays sounds, in this order: the music, the clips beside it, the effect that can be stopped, all other effects.
inline std::vector<engine::AudioSource*> SoundSources(engine::Scene& scene) {
    return scene.Survivors().Find("Dador.AudioManager")->GetAll<engine::AudioSource>();
}

// The clips that are playing and can be heard, "button click" for example.
inline std::string HeardSounds(engine::Scene& scene) {
    std::string names;
    for (auto* source : SoundSources(scene))
        if (source->IsPlaying() && source->Volume() > 0 && !source->IsMuted())
            names += (names.empty() ? "" : " ") + source->Clip()->key.substr(source->Clip()->key.rfind('/') + 1);
    return names;
}
