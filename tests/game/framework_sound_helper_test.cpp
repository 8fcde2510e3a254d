// What the player has switched off stays silent, at once and after a restart; pulses of vibration keep their distance.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/platform/Haptics.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/framework/audio/VibrationHelper.h"
#include "game/framework/util/PrefsUtil.h"
#include "tests/game/SoundStage.h"

using namespace Taplo;

namespace {

struct FeltHaptics : engine::Haptics {
    void Play(engine::Impact impact) override { felt += "LMH"[int(impact)]; }
    std::string felt;
};

struct SoundHelperTest : testing::Test {
    SoundHelperTest() {
        for (std::string_view path : {SoundHelper::Click, SoundHelper::TurnWheel, SoundHelper::BackgroundMusic})
            stage.WriteClip(std::string(path), 2);
        for (std::string_view path : SoundHelper::ComboClips) stage.WriteClip(std::string(path), 1);
        sounds.Init();
    }
    ~SoundHelperTest() override {
        The<SoundHelper>() = {};
        VibrationHelper::Enabled = true;
    }

    SoundStage stage;
    FeltHaptics haptics;
    SoundHelper& sounds = The<SoundHelper>();
};

TEST_F(SoundHelperTest, SwitchesActAtOnceAndSurviveARestart) {
    sounds.PlayBackgroundMusic(SoundHelper::BackgroundMusic);
    sounds.PlayWheelSound();
    sounds.PlayClick();
    EXPECT_EQ(stage.Heard(), "BGM TurnWheel button");

    sounds.ToggleSound();
    EXPECT_EQ(stage.Heard(), "BGM button") << "the switch still clicks";
    stage.Run(0.2);
    EXPECT_EQ(stage.Heard(), "BGM") << "and cuts off all that is longer";
    sounds.PlayClick();
    sounds.PlayWheelSound();
    EXPECT_EQ(stage.Heard(), "BGM");
    sounds.ToggleMusic();
    stage.Run(1);
    EXPECT_EQ(stage.Heard(), "");
    sounds.ToggleVibration();

    sounds = {};
    sounds.Init();
    EXPECT_FALSE(sounds.SoundOn || sounds.MusicOn || sounds.VibrationOn || VibrationHelper::Enabled);
    sounds.PlayBackgroundMusic(SoundHelper::BackgroundMusic);
    EXPECT_EQ(stage.Heard(), "");

    sounds.ToggleMusic();
    stage.Run(3);
    EXPECT_EQ(stage.Heard(), "BGM");
    sounds.ToggleSound();
    EXPECT_EQ(stage.Heard(), "BGM button") << "the tap was silent, the switch answers";
}

TEST_F(SoundHelperTest, StoredSwitchesAreOnOnlyAtOneAndSilentUntilTheyAreRead) {
    PrefsUtil::SetInt("states.sound", 2);
    PrefsUtil::SetInt("states.music", 1);
    sounds = {};
    sounds.PlayClick();
    EXPECT_EQ(stage.Heard(), "");
    sounds.Init();
    EXPECT_FALSE(sounds.SoundOn);
    EXPECT_TRUE(sounds.MusicOn);
    EXPECT_TRUE(sounds.VibrationOn);
}

TEST_F(SoundHelperTest, EachTripleInARowSoundsAnotherNote) {
    std::vector<std::string> heard;
    for (int combo : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 1, 1, 1, 2}) {
        sounds.PlayCombo(combo);
        const engine::AudioSource& source = *stage.Sources().back();
        heard.push_back(fmt::format("{} {:.2f}", stage.Heard().back(), source.pitch));
        stage.Run(1.2);
    }
    const std::vector<std::string> expected{"1 1.00", "2 1.00", "3 1.00", "5 1.00", "6 1.00", "6 1.20", "6 1.33",
                                            "6 1.20", "6 1.00", "6 1.20", "1 1.00", "2 1.00", "1 1.00", "2 1.00"};
    EXPECT_EQ(heard, expected) << "no two in a row are the same";
}

TEST_F(SoundHelperTest, PulsesOfOneStrengthKeepTheirDistance) {
    SoundHelper::VibrateLight();
    EXPECT_EQ(haptics.felt, "") << "the very first moment counts as one";
    stage.Run(0.06, 0.06f);
    SoundHelper::VibrateLight();
    SoundHelper::VibrateLight();
    SoundHelper::VibrateHeavy();
    SoundHelper::VibrateMedium();
    EXPECT_EQ(haptics.felt, "LHM");
    stage.Run(0.04, 0.04f);
    SoundHelper::VibrateLight();
    EXPECT_EQ(haptics.felt, "LHM");
    stage.Run(0.02, 0.02f);
    SoundHelper::VibrateLight();
    EXPECT_EQ(haptics.felt, "LHML");

    sounds.ToggleVibration();
    stage.Run(1);
    SoundHelper::VibrateLight();
    EXPECT_EQ(haptics.felt, "LHML");
}

TEST_F(SoundHelperTest, FadingChangesTheVolumeStepByStep) {
    sounds.PlayBackgroundMusic(SoundHelper::BackgroundMusic);
    engine::AudioSource& music = *stage.Sources()[0];
    music.Stop();
    int done = 0;
    sounds.Fade(music, 1, 0, 0.5, [&](engine::AudioSource& source) { done += &source == &music; });
    EXPECT_TRUE(music.IsPlaying());
    EXPECT_EQ(music.Volume(), 0);
    stage.Run(0.5);
    EXPECT_GT(music.Volume(), 0);
    EXPECT_LT(music.Volume(), 0.5f);
    stage.Run(0.7);
    EXPECT_EQ(music.Volume(), 0.5f);
    EXPECT_EQ(done, 1);

    sounds.ToggleMusic();
    sounds.Fade(music, 1, 0, 1, [&](engine::AudioSource&) { ++done; });
    stage.Run(2);
    EXPECT_FALSE(music.IsPlaying());
    EXPECT_EQ(done, 1);
}

}  // namespace
