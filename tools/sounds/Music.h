// Pieces for kalimba, marimba and glockenspiel, written as text, and those who play them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/sounds/Instruments.h"
#include "tools/sounds/Wave.h"

namespace sounds {

struct Harmony {
    float bass;
    std::vector<float> notes;  // for the accompaniment, the lowest first
};

// A bar for each harmony. Melodies name a pitch and its length in eighths; a dash is a rest.
struct Tune {
    std::string harmonies;
    std::string melody;
};

// Who plays a tune, and how full it sounds.
struct Part {
    const Tune& tune;
    const Instrument& lead;
    float leadLevel;
    std::string figure;  // of the accompaniment: which notes of the harmony on each eighth, a dot for none
    float rhythm = 0;    // shaker and wood
    float second = 0;    // a second voice below the melody
    float answers = 0;   // of the glockenspiel, where the melody rests
};

struct BassNote {
    int eighth;
    float above;  // the harmony's bass
    float strength;
};

struct Piece {
    std::string key;  // below "AudioClips/"
    double beatsPerMinute;
    std::map<std::string, Harmony> harmonies;
    std::vector<BassNote> calmBass, fullBass;
    std::vector<float> shaker;  // on each eighth of a bar
    std::vector<int> knocks;    // eighths with a knock on wood
    float chime = 0;            // how much of the accompaniment sounds an octave higher, too
    std::vector<Part> parts;

    int Bar() const { return int(shaker.size()); }  // eighths
};

const std::vector<Piece>& AllPieces();
Wave Play(const Piece& piece);

}  // namespace sounds
