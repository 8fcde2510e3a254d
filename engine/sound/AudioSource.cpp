#include "engine/sound/AudioSource.h"

#include <cmath>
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
    if (_state != State::Paused) return PlayFrom(0);
    if (!IsActive()) return;
    _start += Now();
    _state = State::Playing;
    if (Sound* sound = Sound::FindAudible()) sound->Resume(_channel);
}

void AudioSource::PlayFrom(double seconds) {
    if (!_clip || !IsActive()) return;
    const double from = _clip->IsLong() ? seconds : 0;
    const float speed = _clip->IsLong() ? 1 : pitch;
    _start = Now() - from;
    _length = loops ? std::numeric_limits<double>::infinity() : _clip->seconds / speed;
    _state = State::Playing;
    if (Sound* sound = Sound::FindAudible()) {
        if (_channel < 0) _channel = sound->OpenChannel();
        sound->Play(_channel, *_clip, AudibleVolume(), speed, loops, from);
    }
}

void AudioSource::Pause() {
    if (!IsPlaying()) return;
    _state = State::Paused;
    _start -= Now();
    if (Sound* sound = Sound::FindAudible()) sound->Pause(_channel);
}

void AudioSource::Stop() {
    // What is over by the clock may have its last moment still to be heard.
    if (Sound* sound = Sound::FindAudible(); sound && (IsPlaying() || _state == State::Paused)) sound->Stop(_channel);
    _state = State::Stopped;
}

bool AudioSource::IsPlaying() const { return _state == State::Playing && Now() - _start < _length; }

double AudioSource::Place() const {
    if (!IsPlaying() && _state != State::Paused) return 0;
    return std::fmod((_state == State::Playing ? Now() : 0) - _start, _clip->seconds);
}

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
