#include "tools/workbench/Recording.h"

#include <stdexcept>
#include <vector>

namespace workbench {

using engine::kSoundRate;
using engine::SoundFrame;

Recording::Recording(const std::string& file) : _file(file, std::ios::binary) {
    if (!_file) throw std::runtime_error(file + " cannot be written");
    WriteHead();
}

Recording::~Recording() { WriteHead(); }

void Recording::GoOn(float seconds) {
    _due += double(seconds) * kSoundRate;
    std::vector<SoundFrame> next(std::size_t(_due) - _frames);
    _mixer.Mix(next);
    _frames += std::uint32_t(next.size());
    _file.write(reinterpret_cast<const char*>(next.data()), std::streamsize(next.size() * sizeof(SoundFrame)));
}

// It tells how long the sound is, which is known only at the end.
void Recording::WriteHead() {
    const auto number = [this](std::uint32_t value, int bytes) {
        for (; bytes > 0; --bytes, value >>= 8) _file.put(char(value));
    };
    constexpr std::uint32_t kFrame = sizeof(SoundFrame), kHead = 36, kFormat = 16, kPlain = 1, kEars = 2, kBits = 16;
    _file.seekp(0);
    _file << "RIFF";
    number(kHead + _frames * kFrame, 4);
    _file << "WAVEfmt ";
    number(kFormat, 4);
    number(kPlain, 2);
    number(kEars, 2);
    number(kSoundRate, 4);
    number(kSoundRate * kFrame, 4);
    number(kFrame, 2);
    number(kBits, 2);
    _file << "data";
    number(_frames * kFrame, 4);
}

}  // namespace workbench
