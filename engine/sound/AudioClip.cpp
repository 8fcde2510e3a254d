#include "engine/sound/AudioClip.h"

#include <cstdint>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/loop/Worker.h"
#include "engine/platform/Package.h"
#include "engine/sound/Sound.h"

namespace engine {

namespace {

std::uint64_t Number(const std::string& bytes, std::size_t at, int size) {
    if (at + std::size_t(size) > bytes.size()) throw std::runtime_error("the file is torn");
    std::uint64_t number = 0;
    while (size-- > 0) number = number << 8 | std::uint8_t(bytes[at + std::size_t(size)]);
    return number;
}

// The first page of the file tells the sample rate, the last one how many samples there are.
float SecondsOf(const std::string& file) {
    const std::string bytes = package::Read(file).value_or("");
    const std::size_t head = bytes.find("\x01vorbis"), lastPage = bytes.rfind("OggS");
    if (head == std::string::npos || lastPage == std::string::npos) throw std::runtime_error("this is no Ogg Vorbis file");
    const auto rate = Number(bytes, head + 12, 4), samples = Number(bytes, lastPage + 6, 8);
    if (rate == 0 || samples == 0) throw std::runtime_error("there is no sound in it");
    return float(double(samples) / double(rate));
}

bool IsHeard() { return Sound::FindAudible() != nullptr; }

std::shared_ptr<Asset> Read(const std::string& file, bool isHeard) {
    auto clip = std::make_shared<AudioClip>();
    clip->seconds = SecondsOf(file);
    if (!isHeard) return clip;
    if (clip->IsLong())
        clip->stream = {Mix_LoadMUS_RW(package::Open(file), 1), Mix_FreeMusic};
    else
        clip->samples = {Mix_LoadWAV_RW(package::Open(file), 1), Mix_FreeChunk};
    if (!clip->stream && !clip->samples) throw std::runtime_error(Mix_GetError());
    return clip;
}

Task<std::shared_ptr<Asset>> Load(std::string, std::string file) {
    co_return co_await The<Workers>().Run([file, isHeard = IsHeard()] { return Read(file, isHeard); });
}

std::shared_ptr<Asset> LoadNow(const std::string&, const std::string& file) { return Read(file, IsHeard()); }

}  // namespace

void RegisterSounds(Assets& assets) { assets.Register<AudioClip>({".ogg", Load, LoadNow}); }

}  // namespace engine
