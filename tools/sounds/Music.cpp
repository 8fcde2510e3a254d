#include "tools/sounds/Music.h"

#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "tools/sounds/Instruments.h"

namespace sounds {

namespace {

constexpr double kBeatsPerMinute = 92;
constexpr double kEighth = 30 / kBeatsPerMinute;
constexpr int kBar = 8;  // eighths

struct Harmony {
    float bass;
    std::vector<float> notes;  // for the accompaniment, the lowest first
};
const std::map<std::string, Harmony> kHarmonies{{"F", {41, {60, 65, 69, 72}}},   {"Gm7", {43, {62, 65, 70, 74}}},
                                                {"Am7", {45, {60, 64, 67, 72}}}, {"Bb", {46, {62, 65, 69, 74}}},
                                                {"C", {48, {60, 64, 67, 72}}},   {"C7", {48, {64, 67, 70, 72}}},
                                                {"Dm7", {50, {60, 65, 69, 74}}}};

// A bar for each harmony. Melodies name a pitch and its length in eighths; a dash is a rest.
struct Tune {
    std::string harmonies;
    std::string melody;
};
const Tune kMorning{"F Dm7 Bb C F Am7 Bb C",
                    "a5/3 g5/1 f5/2 c5/2 | d5/3 f5/1 a5/4 | f5/3 d5/1 c5/2 d5/2 | e5/2 g5/4 -/2 | "
                    "a5/3 g5/1 f5/2 a5/2 | c6/3 a5/1 g5/4 | f5/2 g5/1 f5/1 d5/2 f5/2 | g5/6 -/2"};
const Tune kPath{"F Am7 Bb C Dm7 Bb C7 F",
                 "c5/2 f5/2 a5/3 g5/1 | e5/2 g5/2 c6/4 | d6/2 c6/1 a5/1 f5/2 a5/2 | g5/6 -/2 | "
                 "f5/3 e5/1 d5/2 f5/2 | a5/3 f5/1 d5/2 f5/2 | g5/3 a5/1 g5/2 e5/2 | f5/5 -/3"};
const Tune kMeadow{"Bb C Am7 Dm7 Gm7 C7 F F",
                   "d5/1 f5/1 a5/2 -/1 a5/1 g5/1 f5/1 | g5/3 e5/1 c5/4 | c5/1 e5/1 g5/2 -/1 g5/1 e5/1 c5/1 | f5/3 d5/1 a4/4 | "
                   "bb4/1 d5/1 f5/2 -/1 f5/1 g5/1 f5/1 | e5/2 g5/2 bb5/2 g5/2 | a5/6 g5/1 f5/1 | c5/2 d5/2 f5/2 -/2"};
const Tune kClouds{"Dm7 Bb F C Gm7 Dm7 Bb C",
                   "a5/4 f5/4 | d5/6 c5/2 | c5/4 a5/4 | g5/6 -/2 | bb5/4 a5/2 g5/2 | f5/4 a5/4 | d5/4 f5/4 | g5/4 -/4"};
const Tune kBrook{
    "F Am7 Dm7 C Bb F Gm7 C7",
    "-/1 c5/1 f5/1 a5/2 g5/1 f5/2 | -/1 c5/1 e5/1 g5/2 e5/1 c5/2 | -/1 a4/1 d5/1 f5/2 e5/1 d5/2 | e5/3 d5/1 c5/2 -/2 | "
    "-/1 d5/1 f5/1 a5/2 g5/1 f5/2 | -/1 c5/1 f5/1 a5/2 f5/1 a5/2 | g5/1 f5/1 d5/2 bb4/2 d5/2 | e5/4 g5/2 -/2"};

// Who plays a tune, and how full it sounds.
struct Part {
    const Tune& tune;
    const Instrument& lead;
    float leadLevel;
    std::vector<int> figure;  // of the accompaniment: which note of the harmony on each eighth, -1 for none
    float rhythm = 0;         // shaker and wood
    float second = 0;         // a second voice below the melody
    float answers = 0;        // of the glockenspiel, where the melody rests
};
const std::vector<int> kCalm{0, -1, 1, -1, 2, -1, 1, -1}, kRolling{0, 2, 1, 3, 2, 1, 3, 2}, kSkipping{0, -1, 2, 3, -1, 2, 1, -1};
const std::vector<Part> kPiece{
    {kMorning, kKalimba, 1, kCalm, 0, 0, 1},           {kPath, kKalimba, 1, kRolling, 0.6f, 0, 1},
    {kMeadow, kMarimba, 1.15f, kSkipping, 1, 0.5f, 0}, {kMorning, kMarimba, 1.1f, kRolling, 0.8f, 0, 1},
    {kClouds, kGlockenspiel, 0.5f, kCalm, 0, 0, 0},    {kBrook, kKalimba, 1.05f, kSkipping, 0.7f, 0, 1},
    {kMeadow, kKalimba, 1, kRolling, 1, 0.6f, 0},      {kPath, kKalimba, 0.95f, kCalm, 0.3f, 0.4f, 1},
};

float PitchOf(const std::string& name) {
    static const std::map<char, int> kLetters{{'c', 0}, {'d', 2}, {'e', 4}, {'f', 5}, {'g', 7}, {'a', 9}, {'b', 11}};
    const bool isFlat = name.size() == 3;
    return float(kLetters.at(name.front()) - isFlat + 12 * (name.back() - '0' + 1));
}

class Player {
public:
    Player() : _wave(kBar * kEighth * 8 * double(kPiece.size()), true) {}

    Wave Play() {
        for (const Part& part : kPiece) {
            _harmonies.clear();
            std::istringstream names(part.tune.harmonies);
            for (std::string name; names >> name;) _harmonies.push_back(&kHarmonies.at(name));
            PlayMelody(part);
            for (const Harmony* harmony : _harmonies) PlayBar(part, *harmony);
        }
        _wave.AddRoom(0.22f, 1.3f);
        return std::move(_wave);
    }

private:
    // Every other eighth comes a little late, and nobody is quite exact.
    double Time(int eighth) { return (_bar * kBar + eighth + (eighth % 2 ? 0.1 : 0)) * kEighth + _hand.Around(0.008f, 0.006f); }

    void Hit(const Instrument& instrument, int eighth, float pitch, float strength, float pan) {
        Strike(_wave, instrument, {Time(eighth), pitch, strength * _hand.Around(1, 0.12f), pan});
    }

    void PlayMelody(const Part& part) {
        std::istringstream notes(part.tune.melody);
        int at = 0;
        for (std::string note; notes >> note;) {
            if (note == "|") {
                if (at % kBar) throw std::runtime_error("a bar of the melody does not have eight eighths: " + part.tune.melody);
                continue;
            }
            const std::size_t slash = note.find('/');
            const int length = std::stoi(note.substr(slash + 1));
            const Harmony& harmony = *_harmonies.at(std::size_t(at / kBar));
            if (note.front() != '-') {
                const float pitch = PitchOf(note.substr(0, slash));
                const float strength = 0.42f * part.leadLevel * (at % 4 == 0 ? 1 : 0.85f);
                Hit(part.lead, at, pitch, strength, 0.1f);
                if (part.second > 0 && length > 1) Hit(part.lead, at, Below(pitch, harmony), strength * part.second, -0.15f);
            } else if (length > 1 && part.answers > 0) {
                for (int i = 0; i < 2; ++i)
                    Hit(kGlockenspiel, at + i, harmony.notes[std::size_t(1 + i)] + 24, 0.08f * part.answers, 0.45f);
            }
            at += length;
        }
        if (at != kBar * int(_harmonies.size())) throw std::runtime_error("melody and harmonies differ in length");
    }

    // The nearest note of the harmony that is a third below or lower.
    static float Below(float pitch, const Harmony& harmony) {
        float best = pitch - 12;
        for (float note : harmony.notes)
            for (float octave : {0, 12, 24})
                if (note + octave <= pitch - 3 && note + octave > best) best = note + octave;
        return best;
    }

    void PlayBar(const Part& part, const Harmony& harmony) {
        const bool isFull = part.rhythm > 0.5f;
        Hit(kBass, 0, harmony.bass, 0.3f, 0);
        Hit(kBass, isFull ? 3 : 4, harmony.bass + (isFull ? 12 : 7), 0.18f, 0);
        if (isFull) Hit(kBass, 6, harmony.bass + 7, 0.19f, 0);

        for (std::size_t i = 0; i < 3; ++i) Hit(kPad, 0, harmony.notes[i], 0.028f, float(i) * 0.5f - 0.5f);
        for (int eighth = 0; eighth < kBar; ++eighth)
            if (const int note = part.figure[std::size_t(eighth)]; note >= 0)
                Hit(kMarimba, eighth, harmony.notes[std::size_t(note)], eighth ? 0.13f : 0.17f, -0.35f);

        if (part.rhythm > 0) {
            for (int eighth = 0; eighth < kBar; ++eighth)
                Stroke(_wave, {Time(eighth), 0.07f, 6500, 5500, part.rhythm * (eighth % 2 ? 0.22f : 0.12f), 0.35f, 0.35f});
            for (int eighth : {2, 6}) Hit(kWood, eighth, 77, 0.11f * part.rhythm, -0.2f);
        }
        ++_bar;
    }

    Wave _wave;
    Dice _hand{5};
    int _bar = 0;
    std::vector<const Harmony*> _harmonies;
};

}  // namespace

Wave MakeMusic() { return Player().Play(); }

}  // namespace sounds
