// The way to every sound and vibration of the game: drops what the player has switched off.
//
//     The<SoundHelper>().PlaySound(SoundHelper::BigReward);
//     SoundHelper::VibrateLight();
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/core/Ref.h"
#include "engine/sound/AudioSource.h"
#include "game/framework/singletons/The.h"

namespace Taplo {

class SoundHelper {
public:
    static SoundHelper Instance;
    static SoundHelper* Find() { return &Instance; }

    // Reads what the player chose last. Silent until then.
    void Init();

    bool SoundOn = false;
    bool MusicOn = false;
    bool VibrationOn = false;
    // Each takes effect at once and is remembered.
    void ToggleSound();
    void ToggleMusic();
    void ToggleVibration();

    void PlaySound(std::string_view path, float pitch = 1) const;  // 2 is an octave higher
    void PlayClick() const { PlaySound(Click); }
    void PlayErrorClick();      // something is refused: once, whether the button says so, the words or both
    void PlayCombo(int combo);  // 1 for the first triple in a row; higher with each
    void PlayStoppableSound(std::string_view path) const;  // in place of the one before
    void PlayWheelSound() const { PlayStoppableSound(TurnWheel); }
    void StopWheelSound() const;                      // and every other stoppable one
    void PlayBackgroundMusic(std::string_view path);  // as soon as the player has music on
    // Changes the volume step by step. Without music nothing happens, and onDone is not called.
    void Fade(engine::Ref<engine::AudioSource> source, double duration, double from, double to,
              std::function<void(engine::AudioSource&)> onDone = {}) const;

    // At most one pulse of each strength every 0.05 seconds of game time.
    static void VibrateLight();
    static void VibrateMedium();
    static void VibrateHeavy();
    static bool CanPulse(int channel);  // true uses the channel up

    // --- What there is to hear ---
    static constexpr std::string_view Click = "AudioClips/Game/button";
    static constexpr std::string_view ErrorClick = "AudioClips/Game/btnError";
    static constexpr std::string_view TilePick = "AudioClips/Game/tiles/pick";
    static constexpr std::string_view TileLand = "AudioClips/Game/tiles/land";  // in the tray
    static constexpr std::string_view TileCovered = "AudioClips/Game/tiles/covered";
    static constexpr std::string_view TileDeal = "AudioClips/Game/tiles/deal";
    static constexpr std::string_view TileShuffle = "AudioClips/Game/tiles/shuffle";
    static constexpr std::string_view TrayWarning = "AudioClips/Game/tiles/warning";
    static constexpr std::string_view LevelWon = "AudioClips/Game/level/won";
    static constexpr std::string_view LevelLost = "AudioClips/Game/level/lost";
    static constexpr std::string_view LevelStar = "AudioClips/Game/level/star";
    static constexpr std::string_view BonusTick = "AudioClips/Game/bonus/tick";  // one of its last seconds
    static constexpr std::string_view BonusEnd = "AudioClips/Game/bonus/end";
    static constexpr std::string_view Coin = "AudioClips/Audio/Coin";
    static constexpr std::string_view BigReward = "AudioClips/Audio/BigReward";
    static constexpr std::string_view GuideShow = "AudioClips/Audio/GuideShow";
    static constexpr std::string_view HomeBox = "AudioClips/Audio/HomeBox";
    static constexpr std::string_view NumberMul = "AudioClips/Audio/NumberMul";  // a number runs up for a second
    static constexpr std::string_view Chosen = "AudioClips/Audio/Chosen";
    static constexpr std::string_view OpenCase = "AudioClips/Audio/OpenCase";
    static constexpr std::string_view ScratchOpen = "AudioClips/Audio/ScratchOpen";
    static constexpr std::string_view Unlock = "AudioClips/Audio/Unlock";
    static constexpr std::string_view ScratchRub = "AudioClips/Audio/ScratchRub";
    static constexpr std::string_view GashaponRun = "AudioClips/Audio/GashaponRun";
    static constexpr std::string_view GashaponReward = "AudioClips/Audio/GashaponReward";
    static constexpr std::string_view FragPrizeSpinSelect = "AudioClips/Audio/FragPrizeSpinSelect";
    static constexpr std::string_view SlotsGetReward = "AudioClips/Audio/SlotsGetReward";
    static constexpr std::string_view SlotsLost = "AudioClips/Audio/SlotsLost";
    static constexpr std::string_view SlotsRotate = "AudioClips/Audio/SlotsRotate";
    static constexpr std::string_view SlotsStart = "AudioClips/Audio/SlotsStart";
    static constexpr std::string_view ExtraFlyReward = "AudioClips/Audio/ExtraFlyReward";
    static constexpr std::string_view TurnWheel = "AudioClips/Audio/TurnWheel";
    static constexpr std::string_view WheelCreep = "AudioClips/Audio/WheelCreep";
    static constexpr std::string_view BackgroundMusic = "AudioClips/bg/BGM";  // of the board
    static constexpr std::string_view GamesMusic = "AudioClips/bg/Games";     // of the small games
    static constexpr std::array<std::string_view, 5> ComboClips{
        "AudioClips/Game/effCombines/efx_combine_1", "AudioClips/Game/effCombines/efx_combine_2",
        "AudioClips/Game/effCombines/efx_combine_3", "AudioClips/Game/effCombines/efx_combine_5",
        "AudioClips/Game/effCombines/efx_combine_6"};
    static constexpr float Interval = 0.05f;

    // The pitches at which a clip of an f sounds f, g, a, c, d and the next f, in which all sounds agree.
    static constexpr std::array Scale{1.0f, 1.125f, 1.25f, 1.5f, 1.667f, 2.0f};

private:
    std::string _music{BackgroundMusic};  // what is due at this place of the game
    int _heardCombo = 0;
    std::int64_t _refusedIn = -1;  // frame
};

}  // namespace Taplo
