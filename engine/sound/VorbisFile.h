// Reads an Ogg Vorbis file from anywhere on, piece by piece: its sound takes far less memory than the samples would.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace engine {

constexpr int kSoundRate = 44100;                // of all our sounds, and of the loudspeaker
using SoundFrame = std::array<std::int16_t, 2>;  // one moment, for the left ear and the right one

class VorbisFile {
public:
    explicit VorbisFile(const std::string& file);  // throws std::runtime_error when it is none, or not stereo at that rate
    ~VorbisFile();

    std::int64_t Length() const;  // in frames
    void GoTo(std::int64_t frame);
    // Fills as much as it can at once, and nothing at the end.
    std::span<SoundFrame> Read(std::span<SoundFrame> into);

private:
    struct Decoder;
    std::unique_ptr<Decoder> _decoder;
};

}  // namespace engine
