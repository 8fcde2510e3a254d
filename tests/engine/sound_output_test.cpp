// What really leaves the loudspeaker: the sound system writes it to a file, which the tests read.
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <memory>
#include <span>
#include <thread>
#include <vector>

#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/loop/Worker.h"
#include "engine/platform/Variable.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Sound.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/TempFolder.h"

using namespace engine;

namespace {

using Samples = std::vector<std::int16_t>;  // left and right in turn

int Peak(const Samples& samples) {
    int peak = 0;
    for (int sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

struct OutputTest : testing::Test {
    // Starts the source and hears so many samples, from the first one on that isn't silent.
    Samples Play(std::size_t count) {
        const std::size_t start = Written();
        source.Play();
        for (int tries = 0; tries < 5000; ++tries) {
            const Samples all = Read(start);
            const auto first = std::ranges::find_if(all, [](int sample) { return sample != 0; });
            const auto left = first - (first - all.begin()) % 2;
            if (std::size_t(all.end() - left) >= count) return {left, left + std::ptrdiff_t(count)};
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ADD_FAILURE() << "nothing is heard";
        return Samples(count);
    }
    // What comes next, silence too.
    Samples Listen(std::size_t count) const {
        const std::size_t start = Written();
        while (Written() < start + count) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Samples next = Read(start);
        next.resize(count);
        return next;
    }
    void LetBuffersPass() const { Listen(8192); }

    std::filesystem::path Heard() const { return folder.path / "heard.raw"; }
    std::size_t Written() const { return std::filesystem::file_size(Heard()) / 4 * 2; }
    Samples Read(std::size_t start) const {
        Samples samples(Written() - start);
        std::ifstream stream(Heard(), std::ios::binary);
        stream.seekg(std::streamoff(start * 2));
        stream.read(reinterpret_cast<char*>(samples.data()), std::streamsize(samples.size() * 2));
        return samples;
    }
    static Samples SamplesOf(const AudioClip& clip) {
        Samples samples(clip.samples->alen / 2);
        std::memcpy(samples.data(), clip.samples->abuf, clip.samples->alen);
        return samples;
    }
    AssetPtr<AudioClip> LoadClick() {
        auto loading = assets.Load<AudioClip>("Game/button");
        loop.StepUntil([&] { return !loading.IsPending(); });
        return loading.Get();
    }

    TempFolder folder;
    Variable driver{"SDL_AUDIODRIVER", "disk"}, file{"SDL_DISKAUDIOFILE", (folder.path / "heard.raw").string()},
        pace{"SDL_DISKAUDIODELAY", "2"};
    Sound sound{true};
    Clock clock{0.0};
    Scheduler scheduler;
    Workers workers;
    Loop loop;
    Assets assets{"assets/sounds/AudioClips"};
    Scene scene;
    AudioSource& source = SceneObject::Create("source").Add<AudioSource>();
};

TEST_F(OutputTest, AClipIsHeardAsItIsInItsFileAndLoopsWithoutASeam) {
    RegisterSounds(assets);
    ASSERT_TRUE(Sound::FindAudible());
    const auto clip = LoadClick();
    ASSERT_TRUE(clip && clip->samples);
    EXPECT_NEAR(clip->seconds, float(clip->samples->alen) / 4 / 44100, 1e-4);

    Samples expected = SamplesOf(*clip);
    const std::size_t length = expected.size();
    expected.insert(expected.end(), expected.begin(), expected.begin() + std::ptrdiff_t(length));
    while (expected[0] == 0 && expected[1] == 0) expected.erase(expected.begin(), expected.begin() + 2);

    // As an effect from memory, and decoded while it plays as the music is.
    auto music = std::make_shared<AudioClip>();
    music->seconds = clip->seconds;
    music->stream = {Mix_LoadMUS("assets/sounds/AudioClips/Game/button.ogg"), Mix_FreeMusic};
    source.loops = true;
    for (const AssetPtr<AudioClip>& way : {clip, AssetPtr<AudioClip>(music)}) {
        source.SetClip(way);
        LetBuffersPass();
        const Samples heard = Play(expected.size());
        EXPECT_TRUE(std::ranges::equal(heard, expected, [](int a, int b) { return std::abs(a - b) <= 1; }))
            << (way->stream ? "music" : "effect");
    }
}

TEST_F(OutputTest, VolumeMuteAndPitchAreHeard) {
    RegisterSounds(assets);
    const auto clip = LoadClick();
    const int peak = Peak(SamplesOf(*clip));
    const std::size_t length = SamplesOf(*clip).size();
    source.SetClip(clip);

    source.SetVolume(0.5f);
    EXPECT_NEAR(Peak(Play(length)), peak / 2, peak / 50);

    source.SetMute(true);
    source.Play();
    EXPECT_EQ(Peak(Listen(length)), 0);

    source.SetMute(false);
    source.pitch = 2;
    const Samples high = Play(length);
    EXPECT_GT(Peak({high.begin(), high.begin() + std::ptrdiff_t(length / 4)}), peak / 4);
    EXPECT_EQ(Peak({high.begin() + std::ptrdiff_t(length / 2 + 100), high.end()}), 0) << "it takes half the time";
}

TEST_F(OutputTest, InTheBackgroundEverythingIsSilentAndGoesOnAfterwards) {
    RegisterSounds(assets);
    source.SetClip(LoadClick());
    source.loops = true;
    EXPECT_GT(Peak(Play(20000)), 0);
    sound.SetPaused(true);
    LetBuffersPass();
    EXPECT_EQ(Peak(Listen(30000)), 0);
    sound.SetPaused(false);
    EXPECT_GT(Peak(Listen(30000)), 0);

    source.Pause();
    sound.SetPaused(true);
    sound.SetPaused(false);
    LetBuffersPass();
    EXPECT_EQ(Peak(Listen(30000)), 0) << "the game had paused this one itself";
}

TEST_F(OutputTest, MusicGoesOnAtAnyPlace) {
    const std::string file = "assets/sounds/AudioClips/bg/Games.ogg";
    auto music = std::make_shared<AudioClip>();
    music->seconds = 200;
    music->stream = {Mix_LoadMUS(file.c_str()), Mix_FreeMusic};
    const std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)> whole(Mix_LoadWAV(file.c_str()), Mix_FreeChunk);
    const auto* samples = reinterpret_cast<const std::int16_t*>(whole->abuf);
    constexpr std::size_t kCount = 8192;
    source.SetClip(music);
    for (const double place : {120.5, 3.25, 199.0}) {
        const std::size_t start = Written();
        source.PlayFrom(place);
        while (Written() < start + 4 * kCount) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const Samples heard = Read(start);
        const std::span expected(samples + std::size_t(place * 44100) * 2, kCount);
        const auto isSame = [](int a, int b) { return std::abs(a - b) <= 1; };
        EXPECT_FALSE(std::ranges::search(heard, expected, isSame).empty()) << "at " << place << " seconds";
        source.Stop();
        LetBuffersPass();
    }
}

TEST_F(OutputTest, AnyNumberOfSoundsIsHeardAtOnce) {
    RegisterSounds(assets);
    const auto clip = LoadClick();
    for (int i = 0; i < 20; ++i) {
        auto& one = source.Object().Add<AudioSource>();
        one.SetClip(clip);
        one.loops = true;
        one.Play();
        EXPECT_EQ(Mix_Playing(-1), i + 1);
    }
    const int peak = Peak(Listen(40000));
    EXPECT_GT(peak, 0.8 * 32767);
    EXPECT_LT(peak, 0.86 * 32767) << "all together they would be louder than a loudspeaker can be";
    source.Object().Destroy();
    loop.Step(0.1f);
    EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST(Sound, WithoutADeviceTheGameIsSilentAndGoesOn) {
    const Variable driver("SDL_AUDIODRIVER", "there is no such driver");
    const LogWatch log;
    Sound sound(true);
    EXPECT_FALSE(Sound::FindAudible());
    EXPECT_EQ(log.lines.size(), 1u);

    Clock clock(0.0);
    Scene scene;
    Assets assets("assets/sounds/AudioClips");
    RegisterSounds(assets);
    auto& source = SceneObject::Create("source").Add<AudioSource>();
    source.SetClip(assets.LoadNow<AudioClip>("Game/button"));
    ASSERT_TRUE(source.Clip());
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    clock.Step(source.Clip()->seconds + 0.01f);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(Sound, AFileThatIsNoSoundIsReported) {
    const TempFolder folder;
    folder.Write("text.ogg", "not a sound");
    folder.Write("torn.ogg", "OggS but then it ends \x01vorbis");
    Assets assets(folder.path.string());
    RegisterSounds(assets);
    for (const char* key : {"text", "torn"}) {
        const LogWatch log;
        EXPECT_EQ(assets.LoadNow<AudioClip>(key), nullptr);
        EXPECT_EQ(log.Count(key), 1);
    }
}

}  // namespace
