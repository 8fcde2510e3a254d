// Sound devices that come, go and return. The device is a file, to which the test turns a link.
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/platform/Variable.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Loudspeaker.h"
#include "tests/engine/TempFolder.h"

using namespace engine;

namespace {

constexpr int kMost = 20'000;  // louder samples are softened

// Each frame holds its own number.
AssetPtr<AudioClip> Numbers() {
    constexpr int kCount = 20 * kMost;
    auto clip = std::make_shared<AudioClip>();
    for (int i = 0; i < kCount; ++i) clip->frames.push_back({std::int16_t(i % kMost), std::int16_t(i / kMost)});
    clip->seconds = float(kCount) / kSoundRate;
    return clip;
}

// The numbers of the next frames there.
std::vector<int> Hear(std::ifstream& device) {
    std::vector<SoundFrame> frames(4096);
    device.read(reinterpret_cast<char*>(frames.data()), std::streamsize(frames.size() * sizeof(SoundFrame)));
    std::vector<int> numbers;
    for (auto& frame : frames) numbers.push_back(frame[0] + kMost * frame[1]);
    while (!numbers.empty() && numbers.front() == 0) numbers.erase(numbers.begin());  // it opens with silence
    return numbers;
}

TEST(Loudspeaker, ADeviceComesLateAndGoesAndReturnsAndTheMusicGoesOn) {
    const TempFolder folder;
    const auto device = folder.path / "device", first = folder.path / "first", second = folder.path / "second";
    const Variable driver("SDL_AUDIODRIVER", "disk"), file("SDL_DISKAUDIOFILE", device.string()), pace("SDL_DISKAUDIODELAY", "5");
    const auto turnTo = [&](const std::filesystem::path& pipe) {
        mkfifo(pipe.c_str(), 0600);
        std::filesystem::create_symlink(pipe, folder.path / "next");
        std::filesystem::rename(folder.path / "next", device);
    };
    std::signal(SIGPIPE, SIG_IGN);  // whoever writes to a pipe that has gone
    std::filesystem::create_symlink("/nowhere/at/all", device);

    Loudspeaker speaker;
    speaker.Start();
    Clock clock(0.0);
    Scene scene;
    AudioSource& music = SceneObject::Create("music").Add<AudioSource>();
    music.SetClip(Numbers());
    music.loops = true;
    music.Play();
    std::this_thread::sleep_for(std::chrono::milliseconds(200));  // there is nothing yet
    turnTo(first);
    std::ifstream stream(first, std::ios::binary);
    const auto before = Hear(stream);
    ASSERT_FALSE(before.empty());
    EXPECT_EQ(before.front(), 1);

    turnTo(second);
    stream.close();
    stream.open(second, std::ios::binary);
    const auto after = Hear(stream);
    ASSERT_FALSE(after.empty());
    EXPECT_GT(after.front(), before.back());
    for (std::size_t i = 1; i < after.size(); ++i) ASSERT_EQ(after[i], after[i - 1] + 1);
}

// Without a sound card it is looked for again and again, and somebody's terminal would fill up.
TEST(Loudspeaker, TheSearchForADeviceIsSilent) {
    const Variable driver("SDL_AUDIODRIVER", "alsa"), card("ALSA_CARD", "none");
    testing::internal::CaptureStderr();
    {
        Loudspeaker speaker;
        speaker.Start();
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
    }
    EXPECT_PRED_FORMAT2(testing::IsNotSubstring, "ALSA lib", testing::internal::GetCapturedStderr());
}

// A device that takes nothing, for ever.
struct HangingDevice {
    HangingDevice() { mkfifo(path.c_str(), 0600); }

    const TempFolder folder;
    const std::string path = folder.path / "device";
    const Variable driver{"SDL_AUDIODRIVER", "disk"}, file{"SDL_DISKAUDIOFILE", path};
};

TEST(Loudspeaker, ADeviceThatHangsDoesNotKeepTheGameFromEnding) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const HangingDevice device;
    const auto play = [] {
        {
            Loudspeaker speaker;
            speaker.Start();
            std::this_thread::sleep_for(std::chrono::milliseconds(200));
        }
        std::_Exit(EXIT_FAILURE);  // it did not hang
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(EXIT_SUCCESS), "");
}

TEST(Loudspeaker, ADeviceThatHangsDoesNotHideWhyTheGameCannotStart) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const HangingDevice device;
    const Variable noDisplay("SDL_VIDEODRIVER", "none,offscreen");
    const auto play = [&] {
        try {
            AppSettings settings;
            settings.saveFolder = device.folder.path / "saves";
            const App app(settings);
        } catch (const std::runtime_error& failure) {
            std::fputs(failure.what(), stderr);
            std::_Exit(EXIT_FAILURE);
        }
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(EXIT_FAILURE), "no display");
}

}  // namespace
