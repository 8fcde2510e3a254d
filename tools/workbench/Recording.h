// What a player would hear of a simulated game, as a WAV file.
#pragma once

#include <cstdint>
#include <fstream>
#include <string>

#include "engine/sound/Mixer.h"

namespace workbench {

class Recording {
public:
    explicit Recording(const std::string& file);  // before the game loads its first sound
    ~Recording();

    void GoOn(float seconds);

private:
    void WriteHead();

    engine::Mixer _mixer;
    std::ofstream _file;
    double _due = 0;            // frames that should be there by now
    std::uint32_t _frames = 0;  // that are
};

}  // namespace workbench
