#include "engine/sound/Sound.h"

#include <algorithm>
#include <cmath>
#include <span>

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/core/Log.h"
#include "engine/sound/AudioClip.h"

namespace engine {

namespace {

constexpr int kRate = 44100, kEars = 2;
using Frame = std::int16_t[kEars];

// The same sound, played faster and therefore higher.
std::shared_ptr<Mix_Chunk> Pitched(const Mix_Chunk& original, float pitch) {
    const std::size_t count = original.alen / sizeof(Frame);
    const std::size_t newCount = std::size_t(double(count) / pitch);
    auto* samples = static_cast<Frame*>(SDL_malloc(std::max<std::size_t>(newCount, 1) * sizeof(Frame)));
    const auto* from = reinterpret_cast<const Frame*>(original.abuf);
    for (std::size_t i = 0; i < newCount; ++i) {
        const double place = double(i) * pitch;
        const std::size_t left = std::min(std::size_t(place), count - 1), right = std::min(left + 1, count - 1);
        for (int ear = 0; ear < kEars; ++ear)
            samples[i][ear] = std::int16_t(std::lerp(from[left][ear], from[right][ear], place - double(left)));
    }
    Mix_Chunk* chunk = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(samples), Uint32(newCount * sizeof(Frame)));
    chunk->allocated = 1;  // the samples go with it
    return {chunk, Mix_FreeChunk};
}

// However many sounds come together, nothing clips: the loudest moments bend towards a ceiling.
void Soften(void*, Uint8* bytes, int size) {
    constexpr float kBend = 0.72f * 32767, kCeiling = 0.85f * 32767, kRoom = kCeiling - kBend;
    for (std::int16_t& sample : std::span(reinterpret_cast<std::int16_t*>(bytes), std::size_t(size) / sizeof(std::int16_t)))
        if (const float loud = std::abs(float(sample)); loud > kBend)
            sample = std::int16_t(std::copysign(kBend + kRoom * std::tanh((loud - kBend) / kRoom), float(sample)));
}

}  // namespace

Sound::Sound(bool isAudible) : _isAudible(isAudible && Open()) {}

Sound::~Sound() {
    if (!_isAudible) return;
    Mix_CloseAudio();
    Close();
}

bool Sound::Open() {
    constexpr int kSamplesAhead = 1024;  // 23 ms
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_Init(MIX_INIT_OGG) &&
        Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, kEars, kSamplesAhead, nullptr, 0) == 0) {
        Mix_SetPostMix(Soften, nullptr);
        return true;
    }
    LogWarning("there is no sound: {}", SDL_GetError());
    Close();
    return false;
}

void Sound::Close() {
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Sound::SetPaused(bool paused) {
    for (int channel = 0; channel < int(_channels.size()); ++channel) {
        bool& isHeld = _channels[std::size_t(channel)].isHeld;
        const bool isSounding = IsStream(channel) ? !Mix_PausedMusic() : !Mix_Paused(channel);
        if (paused && isSounding) {
            isHeld = true;
            Pause(channel);
        } else if (!paused && isHeld) {
            isHeld = false;
            Resume(channel);
        }
    }
}

int Sound::OpenChannel() {
    auto free = std::ranges::find(_channels, false, &Channel::isOpen);
    if (free == _channels.end()) {
        free = _channels.emplace(free);
        Mix_AllocateChannels(int(_channels.size()));
    }
    free->isOpen = true;
    return int(free - _channels.begin());
}

void Sound::CloseChannel(int channel) {
    Stop(channel);
    _channels[std::size_t(channel)] = {};
}

void Sound::Play(int channel, const AudioClip& clip, float volume, float pitch, bool loops, double from) {
    Stop(channel);
    if (clip.stream) {
        Mix_HaltMusic();
        _streaming = channel;
        SetVolume(channel, volume);
        if (Mix_FadeInMusicPos(clip.stream.get(), loops ? -1 : 0, 0, from) != 0)
            LogWarning("a sound cannot be played: {}", Mix_GetError());
    } else if (clip.samples) {
        auto& samples = _channels[std::size_t(channel)].samples;
        samples = pitch == 1 ? clip.samples : Pitched(*clip.samples, pitch);
        SetVolume(channel, volume);
        Mix_PlayChannel(channel, samples.get(), loops ? -1 : 0);
    }
}

void Sound::Stop(int channel) {
    if (IsStream(channel)) {
        Mix_HaltMusic();
        _streaming = -1;
    } else {
        Mix_HaltChannel(channel);
    }
}

void Sound::Pause(int channel) { IsStream(channel) ? Mix_PauseMusic() : Mix_Pause(channel); }

void Sound::Resume(int channel) { IsStream(channel) ? Mix_ResumeMusic() : Mix_Resume(channel); }

void Sound::SetVolume(int channel, float volume) {
    const int steps = int(std::lround(volume * MIX_MAX_VOLUME));
    IsStream(channel) ? Mix_VolumeMusic(steps) : Mix_Volume(channel, steps);
}

}  // namespace engine
