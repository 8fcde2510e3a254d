// Writes every sound of the game as a WAV file into a folder and tells how loud each is. See make.
#include <cmath>
#include <cstdio>
#include <exception>
#include <filesystem>

#include "tools/sounds/Effects.h"
#include "tools/sounds/Music.h"

using namespace sounds;

namespace {

constexpr double kLongest = 6;          // seconds of an effect
constexpr float kHighestPeak = 0.8f;    // room for what packing adds
constexpr float kEffectLoudness = -16;  // of the loudest moment
constexpr float kMusicLoudness = -18;   // of the whole; the game plays it at half its volume

void Finish(Wave& wave, const std::filesystem::path& folder, const std::string& key, float loudness, float wanted) {
    const std::filesystem::path file = folder / (key + ".wav");
    wave.Scale(std::pow(10.0f, (wanted - loudness) / 20));
    const float peak = wave.Peak();
    if (peak > kHighestPeak) wave.Scale(kHighestPeak / peak);
    std::filesystem::create_directories(file.parent_path());
    wave.Save(file);
    std::printf("%-30s %6.2f s  %5.1f dB  peak %.2f%s\n", key.c_str(), double(wave.Size()) / kRate, double(wave.LoudestMoment()),
                double(wave.Peak()), peak > kHighestPeak ? "  (held back)" : "");
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) return std::fprintf(stderr, "usage: sounds FOLDER\n"), 2;
    const std::filesystem::path folder = arguments[1];
    try {
        for (const Effect& effect : AllEffects()) {
            Wave wave(kLongest);
            effect.make(wave);
            wave.AddRoom(0.12f, 0.5f);
            wave.Trim();
            Finish(wave, folder, effect.key, wave.LoudestMoment(), kEffectLoudness + effect.louder);
        }
        for (const Piece& piece : AllPieces()) {
            Wave music = Play(piece);
            Finish(music, folder, piece.key, music.Loudness(), kMusicLoudness);
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
