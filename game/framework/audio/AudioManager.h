// Makes every sound of the game: the music, one effect that can be cut off, and any number that may overlap.
// Features ask SoundHelper, which knows what the player has switched on.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "engine/sound/AudioSource.h"
#include "engine/tween/Tween.h"
#include "game/framework/core/Singleton.h"

namespace Taplo {

class AudioManager : public Singleton<AudioManager>, public engine::Tracked {
public:
    ~AudioManager() override { EndTasks(); }
    void OnInit() override;
    engine::Task<> Prepare();  // loads every clip, so that none is late when it is played first; that takes 2 MB

    // --- Each loads its clip first and returns at once. A clip that doesn't exist plays nothing. While the game's time stands
    // still, the effects that may overlap wait with it. ---
    void PlaySound(std::string path) { PlaySound(std::move(path), _soundVolume); }
    void PlaySound(std::string path, float volume, float pitch = 1);
    // The latest request counts. One piece fades out before the next begins, and each goes on where it was left.
    void PlayMusic(std::string path, bool loop);
    void PlayMusicOnce(std::string path);       // beside the music, as loud as it
    void PlayStoppableSound(std::string path);  // in place of the one before
    void StopStoppableSound();

    void StopMusic();
    void LowerMusic(bool on);  // lets something else be heard
    void PauseMusic();
    void ResumeMusic();

    // --- Volumes reach from 0 to 1 ---
    float MusicVolume() const { return _musicVolume; }
    void SetMusicVolume(float volume);
    float SoundVolume() const { return _soundVolume; }
    void SetSoundVolume(float volume);
    bool Mute() const { return _mute; }  // of the effects that may overlap
    void SetMute(bool mute);
    bool MusicMute() const { return _musicMute; }
    void SetMusicMute(bool mute);  // off: starts the music that was asked for meanwhile

private:
    using Clip = engine::AssetPtr<engine::AudioClip>;
    using Source = engine::Ref<engine::AudioSource>;

    engine::SceneObject& Host();
    engine::Task<Clip> LoadClip(std::string path);
    engine::Task<> StartSound(std::string path, float volume, float pitch);
    engine::Task<> StartMusic(std::string path, bool loop);
    void LeaveMusic();
    void FadeMusic(float part);
    engine::Task<> StartMusicOnce(std::string path);
    engine::Task<> StartStoppableSound(std::string path);
    engine::Task<> WaitPlayEnd(Source source);
    Source TakeIdleSource();
    void ReleaseSource(Source source);
    void ApplyMusicVolume();
    template <class Change>
    void ForEachEffect(Change change);

    static constexpr std::size_t kMaxIdleSources = 3;

    std::map<std::string, Clip, std::less<>> _clipCache;  // also of paths without a clip; never shrinks
    Source _musicSource, _onceSource, _stoppableSource;
    std::vector<Source> _idleSources, _busySources;
    std::string _requestedMusicPath, _currentMusicPath;
    std::map<std::string, double, std::less<>> _musicPlaces;  // where each piece goes on
    int _musicRequest = 0;                                    // counts them, so that an outdated load is recognised
    float _musicVolume = 0.5f;
    float _musicPart = 1;  // of the volume, while it is lowered
    engine::Tween _lowering;
    float _musicFade = 1;  // the same for one piece, between two
    engine::Tween _fading;
    float _soundVolume = 1;
    bool _mute = false;
    bool _musicMute = false;
    engine::Ref<engine::SceneObject> _host;
};

}  // namespace Taplo
