// What the sounds are made with: struck wood, metal and glass, each a handful of dying tones, and brushed noise.
#pragma once

#include <vector>

#include "tools/sounds/Wave.h"

namespace sounds {

struct Tone {
    float ratio;  // to the note's own frequency
    float level;
    float seconds;  // until it cannot be heard any more; lower notes ring longer
};

struct Instrument {
    std::vector<Tone> tones;
    float attack = 0.002f;  // seconds
    float knock = 0;        // of the mallet
    float bend = 0;         // semitones from which it glides to its note
};

extern const Instrument kMarimba, kKalimba, kGlockenspiel, kGlass, kWood, kDrop, kBass, kPad;

// Pitches are MIDI numbers: 60 is the c in the middle, 69 has 440 Hz.
struct Note {
    double at;
    float pitch;
    float strength = 1;
    float pan = 0;
};
void Strike(Wave& wave, const Instrument& instrument, Note note);

// Noise around a frequency that glides, swelling up to `peak` (0 to 1 of its length) and down again.
struct Brush {
    double at;
    float seconds;
    float fromHertz, toHertz;
    float strength = 1;
    float peak = 0.4f;
    float pan = 0;
};
void Stroke(Wave& wave, Brush brush);

// Notes of the game's scale, f major without its half steps, in which all of them sound well together:
// 0 is the f above the middle c, 5 the next f.
float Step(int step);

// The same numbers between 0 and 1 each time.
class Dice {
public:
    explicit Dice(unsigned seed) : _state(seed) {}
    float Roll() {
        _state = _state * 1664525u + 1013904223u;
        return float(_state >> 8) / float(1 << 24);
    }
    float Around(float middle, float away) { return middle + away * (2 * Roll() - 1); }

private:
    unsigned _state;
};

}  // namespace sounds
