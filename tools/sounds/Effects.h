// The recipes of the short sounds.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/sounds/Wave.h"

namespace sounds {

struct Effect {
    std::string key;  // below "AudioClips/"
    float louder;     // decibels above the others; what is heard often is quieter
    std::function<void(Wave&)> make;
};

const std::vector<Effect>& AllEffects();

}  // namespace sounds
