#include "engine/sound/Mixer.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <exception>

#include "engine/core/Log.h"

namespace engine {

namespace {

// However many sounds come together, nothing clips: the loudest moments bend towards a ceiling.
std::int16_t Soften(float sample) {
    constexpr float kBend = 0.72f * 32767, kCeiling = 0.85f * 32767, kRoom = kCeiling - kBend;
    const float loud = std::abs(sample);
    return std::int16_t(
        std::lround(loud <= kBend ? sample : std::copysign(kBend + kRoom * std::tanh((loud - kBend) / kRoom), sample)));
}

}  // namespace

// A clip that is being heard.
class Mixer::Voice {
public:
    Voice(int number, AssetPtr<AudioClip> clip, float volume, float pitch, bool loops, double from)
        : number(number),
          loops(loops),
          volume(volume),
          _clip(std::move(clip)),
          _pitch(pitch),
          _gain(volume),
          _start(std::int64_t(from * kSoundRate)) {}

    // False when that was the last of it.
    bool AddTo(std::span<float> sum) {
        constexpr float kStep = 1.0f / 256;                      // a volume that jumps clicks: it takes 6 ms to go all the way
        if (isEnding && (isPaused || !_hasBegun)) return false;  // it is silent already
        if (isPaused) return true;
        if (!_hasBegun && !Begin()) return false;
        const float wanted = isEnding ? 0 : volume.load();
        for (std::size_t i = 0; i < sum.size(); i += 2) {
            _gain += std::clamp(wanted - _gain, -kStep, kStep);
            if (isEnding && _gain == 0) return false;
            for (std::size_t ear = 0; ear < 2; ++ear) sum[i + ear] += _gain * std::lerp(_now[ear], _next[ear], _between);
            for (_between += _pitch; _between >= 1; --_between)
                if (!GoOn()) return false;
        }
        return true;
    }

    const int number;
    const bool loops;
    // What the game may change meanwhile.
    std::atomic<float> volume;
    std::atomic<bool> isPaused = false, isEnding = false;

private:
    bool Begin() {
        _hasBegun = true;
        return GoOn() && GoOn();
    }
    // The frame after the last one is silent.
    bool GoOn() {
        _now = _next;
        if (_isOver) return false;
        if (_at == _block.size()) ReadOn();
        _isOver = _block.empty();
        _next = _isOver ? std::array{0.0f, 0.0f} : std::array{float(_block[_at][0]), float(_block[_at][1])};
        ++_at;
        return true;
    }
    void ReadOn() {
        _at = 0;
        if (!_clip->frames.empty()) {
            const bool isFirst = _block.empty();
            const std::span<const SoundFrame> all = _clip->frames;
            _block = isFirst ? all.subspan(std::min(std::size_t(_start), all.size())) : loops ? all : all.first(0);
            return;
        }
        try {
            if (!_stream) {
                _stream = std::make_unique<VorbisFile>(_clip->file);
                _stream->GoTo(_start);
            }
            _block = _stream->Read(_decoded);
            if (!_block.empty() || !loops) return;
            _stream->GoTo(0);
            _block = _stream->Read(_decoded);
        } catch (const std::exception& failure) {
            LogWarning("{} cannot be played: {}", _clip->key, failure.what());
            _block = {};
        }
    }

    const AssetPtr<AudioClip> _clip;
    const float _pitch;
    float _gain;  // follows the volume
    const std::int64_t _start;
    std::unique_ptr<VorbisFile> _stream;  // of a long clip
    std::array<SoundFrame, 512> _decoded;
    std::span<const SoundFrame> _block;  // what is to be heard next, from _at on
    std::size_t _at = 0;
    std::array<float, 2> _now{}, _next{};
    float _between = 0;  // these two
    bool _hasBegun = false, _isOver = false;
};

Mixer::Mixer() = default;
Mixer::~Mixer() = default;

int Mixer::Play(AssetPtr<AudioClip> clip, float volume, float pitch, bool loops, double from) {
    const std::lock_guard guard(_lock);
    ++_last;
    if (_isHeard || loops) _voices.push_back(std::make_shared<Voice>(_last, std::move(clip), volume, pitch, loops, from));
    return _last;
}

Mixer::Voice* Mixer::Numbered(int number) {
    const auto found = std::ranges::find(_voices, number, [](auto& voice) { return voice->number; });
    return found == _voices.end() ? nullptr : found->get();
}

void Mixer::Stop(int voice) {
    const std::lock_guard guard(_lock);
    if (Voice* found = Numbered(voice)) found->isEnding = true;
}

void Mixer::SetPaused(int voice, bool paused) {
    const std::lock_guard guard(_lock);
    if (Voice* found = Numbered(voice)) found->isPaused = paused;
}

void Mixer::SetVolume(int voice, float volume) {
    const std::lock_guard guard(_lock);
    if (Voice* found = Numbered(voice)) found->volume = volume;
}

void Mixer::Hold(bool isHeld) {
    const std::lock_guard guard(_lock);
    _isHeld = isHeld;
}

void Mixer::SetHeard(bool isHeard) {
    const std::lock_guard guard(_lock);
    _isHeard = isHeard;
    if (!isHeard) std::erase_if(_voices, [](auto& voice) { return !voice->loops || voice->isEnding; });
}

void Mixer::Mix(std::span<SoundFrame> next) {
    _sum.assign(next.size() * 2, 0);
    {
        const std::lock_guard guard(_lock);
        if (!_isHeld) _sounding = _voices;
    }
    std::erase_if(_sounding, [this](auto& voice) { return voice->AddTo(_sum); });  // what stays is over
    {
        const std::lock_guard guard(_lock);
        std::erase_if(_voices, [this](auto& voice) { return std::ranges::count(_sounding, voice) > 0; });
    }
    _sounding.clear();
    for (std::size_t i = 0; i < next.size(); ++i) next[i] = {Soften(_sum[2 * i]), Soften(_sum[2 * i + 1])};
}

}  // namespace engine
