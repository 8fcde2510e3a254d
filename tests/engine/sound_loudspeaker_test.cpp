// Sound devices that go and come. The device is a file, to which the tests turn a link: writing to some files fails.
#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>
#include <vector>

#include <gtest/gtest.h>

#include "engine/loop/Clock.h"
#include "engine/platform/Variable.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Loudspeaker.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/TempFolder.h"

using namespace engine;

namespace {

struct LoudspeakerTest : testing::Test {
    void TurnTo(const std::filesystem::path& file) const {
        std::filesystem::create_symlink(file, folder.path / "next");
        std::filesystem::rename(folder.path / "next", folder.path / "device");
    }
    // What is written there, once it is so much.
    std::vector<SoundFrame> Hear(const std::string& file, std::size_t count) const {
        std::vector<SoundFrame> heard(count);
        const auto bytes = count * sizeof(SoundFrame);
        const auto path = folder.path / file;
        for (int tries = 0; !std::filesystem::exists(path) || std::filesystem::file_size(path) < bytes; ++tries) {
            if (tries == 10'000) return {};
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        std::ifstream(path, std::ios::binary).read(reinterpret_cast<char*>(heard.data()), std::streamsize(bytes));
        return heard;
    }

    TempFolder folder;
    Variable driver{"SDL_AUDIODRIVER", "disk"}, file{"SDL_DISKAUDIOFILE", (folder.path / "device").string()},
        pace{"SDL_DISKAUDIODELAY", "5"};
    LogWatch log;
    Clock clock{0.0};
    Scene scene;
    AudioSource& music = SceneObject::Create("music").Add<AudioSource>();
};

// Each frame holds its own number.
AssetPtr<AudioClip> Numbers() {
    auto clip = std::make_shared<AudioClip>();
    for (int i = 0; i < 20'000; ++i) clip->frames.push_back({std::int16_t(i), 0});
    clip->seconds = 20'000.0f / kSoundRate;
    return clip;
}

TEST_F(LoudspeakerTest, ADeviceComesLateAndGoesAndReturnsAndTheMusicGoesOn) {
    TurnTo("/nowhere/at/all");
    Loudspeaker speaker;
    music.SetClip(Numbers());
    music.loops = true;
    music.Play();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_EQ(log.Count("no sound"), 1);

    TurnTo("/dev/full");  // it opens, and fails a moment later
    std::this_thread::sleep_for(std::chrono::milliseconds(1500));
    TurnTo(folder.path / "last");
    const auto heard = Hear("last", 4096);
    ASSERT_EQ(heard.size(), 4096u);
    EXPECT_GT(heard.front()[0], 0) << "it does not begin anew";
    for (std::size_t i = 1; i < heard.size(); ++i) ASSERT_EQ(heard[i][0], heard[i - 1][0] + 1);
}

}  // namespace
