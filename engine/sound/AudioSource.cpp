#include "engine/sound/AudioSource.h"

#include <limits>

#include "engine/loop/Clock.h"
#include "engine/sound/Sound.h"

namespace engine {

// Sounds go on while the game's time stands still.
static double Now() { return The<Clock>().UnscaledTime(); }

AudioSource::~AudioSource() {
    if (Sound* sound = Sound::FindAudible(); sound && _channel >= 0) sound->CloseChannel(_channel);
}

void AudioSource::SetClip(AssetPtr<AudioClip> clip) {
    Stop();
    _clip = std::move(clip);
}

void AudioSource::Play() {
    if (!_clip || !IsActive()) return;
    Sound* sound = Sound::FindAudible();
    if (_state == State::Paused) {
        _end += Now();
        if (sound) sound->Resume(_channel);
    } else {
        const float speed = _clip->IsLong() ? 1 : pitch;
        _end = loops ? std::numeric_limits<double>::infinity() : Now() + _clip->seconds / speed;
        if (sound) {
            if (_channel < 0) _channel = sound->OpenChannel();
            sound->Play(_channel, *_clip, AudibleVolume(), speed, loops);
        }
    }
    _state = State::Playing;
}

void AudioSource::Pause() {
    if (!IsPlaying()) return;
    _state = State::Paused;
    _end -= Now();
    if (Sound* sound = Sound::FindAudible()) sound->Pause(_channel);
}

void AudioSource::Stop() {
    // What is over by the clock may have its last moment still to be heard.
    if (Sound* sound = Sound::FindAudible(); sound && (IsPlaying() || _state == State::Paused)) sound->Stop(_channel);
    _state = State::Stopped;
}

bool AudioSource::IsPlaying() const { return _state == State::Playing && Now() < _end; }

void AudioSource::SetVolume(float volume) {
    _volume = volume;
    UpdateVolume();
}

void AudioSource::SetMute(bool mute) {
    _isMuted = mute;
    UpdateVolume();
}

void AudioSource::UpdateVolume() {
    if (Sound* sound = Sound::FindAudible(); sound && _channel >= 0) sound->SetVolume(_channel, AudibleVolume());
}

}  // namespace engine
