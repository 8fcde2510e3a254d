/*
 * Plays a piece written as text into one Wave. A Player takes the parts in order: it looks up the
 * harmonies of the tune, lays the melody over all bars of the part, then adds bass, pad,
 * accompaniment and rhythm bar by bar; the room comes last, over the whole mix. _bar counts the
 * finished bars and places the sounds in time, while _hand supplies small deviations that repeat
 * on each run.
 */
#include "tools/sounds/Music.h"

#include <iterator>
#include <sstream>
#include <stdexcept>

namespace sounds {

namespace {

// Three characters mean a flat, and the octave is a single digit: "bb4" gives 11 - 1 + 12 * 5 =
// 70. An unknown letter throws.
float PitchOf(const std::string& name) {
    static const std::map<char, int> kLetters{{'c', 0}, {'d', 2}, {'e', 4}, {'f', 5}, {'g', 7}, {'a', 9}, {'b', 11}};
    const bool isFlat = name.size() == 3;
    return float(kLetters.at(name.front()) - isFlat + 12 * (name.back() - '0' + 1));
}

std::vector<std::string> Words(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

class Player {
public:
    // Seconds() reads _piece and _eighth, so both must stay declared before _wave.
    explicit Player(const Piece& piece) : _piece(piece), _eighth(30 / piece.beatsPerMinute), _wave(Seconds(), true) {}

    Wave Play() {
        for (const Part& part : _piece.parts) {
            _harmonies.clear();
            for (const std::string& name : Words(part.tune.harmonies)) _harmonies.push_back(&_piece.harmonies.at(name));
            // The melody has to come before the bars: it counts from the first bar of the part,
            // and PlayBar moves _bar on.
            PlayMelody(part);
            for (const Harmony* harmony : _harmonies) PlayBar(part, *harmony);
        }
        _wave.AddRoom(0.22f, 1.3f);
        // The wave is moved out, so a Player can play only once.
        return std::move(_wave);
    }

private:
    double Seconds() const {
        std::size_t bars = 0;
        for (const Part& part : _piece.parts) bars += Words(part.tune.harmonies).size();
        return double(bars) * _piece.Bar() * _eighth;
    }

    // Every other eighth comes a little late, and nobody is quite exact.
    double Time(int eighth) {
        // The deviation lies between 2 and 14 ms, so no sound starts before the piece does.
        return (_bar * _piece.Bar() + eighth + (eighth % 2 ? 0.1 : 0)) * _eighth + _hand.Around(0.008f, 0.006f);
    }

    void Hit(const Instrument& instrument, int eighth, float pitch, float strength, float pan) {
        Strike(_wave, instrument, {Time(eighth), pitch, strength * _hand.Around(1, 0.12f), pan});
    }

    void PlayMelody(const Part& part) {
        int at = 0;
        for (const std::string& note : Words(part.tune.melody)) {
            if (note == "|") {
                if (at % _piece.Bar()) throw std::runtime_error("a bar of the melody is too long or short: " + part.tune.melody);
                continue;
            }
            const std::size_t slash = note.find('/');
            const int length = std::stoi(note.substr(slash + 1));
            // Throws when the melody runs past the last harmony; the check after the loop catches
            // one that is too short.
            const Harmony& harmony = *_harmonies.at(std::size_t(at / _piece.Bar()));
            if (note.front() != '-') {
                const float pitch = PitchOf(note.substr(0, slash));
                const float strength = 0.42f * part.leadLevel * (at % _piece.Bar() % 4 == 0 ? 1 : 0.85f);
                Hit(part.lead, at, pitch, strength, 0.1f);
                if (part.second > 0 && length > 1) Hit(part.lead, at, Below(pitch, harmony), strength * part.second, -0.15f);
            } else if (length > 1 && part.answers > 0) {
                // Only the first two eighths of a rest are answered, however long it is, with the
                // second and third notes of the harmony two octaves up.
                for (int i = 0; i < 2; ++i)
                    Hit(kGlockenspiel, at + i, harmony.notes[std::size_t(1 + i)] + 24, 0.08f * part.answers, 0.45f);
            }
            at += length;
        }
        if (at != _piece.Bar() * int(_harmonies.size())) throw std::runtime_error("melody and harmonies differ in length");
    }

    // The nearest note of the harmony that is a third below or lower.
    static float Below(float pitch, const Harmony& harmony) {
        // An octave below is the fallback. For pitch 81 over {62, 65, 69, 74} the limit is 78, and
        // 65 + 12 = 77 wins over 74.
        float best = pitch - 12;
        for (float note : harmony.notes)
            for (float octave : {0, 12, 24})
                if (note + octave <= pitch - 3 && note + octave > best) best = note + octave;
        return best;
    }

    void PlayBar(const Part& part, const Harmony& harmony) {
        for (const BassNote& note : part.rhythm > 0.5f ? _piece.fullBass : _piece.calmBass)
            Hit(kBass, note.eighth, harmony.bass + note.above, note.strength, 0);

        for (std::size_t i = 0; i < 3; ++i) Hit(kPad, 0, harmony.notes[i], 0.028f, float(i) * 0.5f - 0.5f);
        const std::vector<std::string> figure = Words(part.figure);
        // A word may hold several digits, which sound together: "12" strikes notes 1 and 2. Too
        // few words for the bar, or a digit beyond the harmony, throws.
        for (int eighth = 0; eighth < _piece.Bar(); ++eighth)
            for (const char note : figure.at(std::size_t(eighth)))
                if (note != '.') Accompany(eighth, harmony.notes.at(std::size_t(note - '0')));

        if (part.rhythm > 0) {
            for (int eighth = 0; eighth < _piece.Bar(); ++eighth)
                Stroke(_wave, {Time(eighth), 0.07f, 6500, 5500, part.rhythm * _piece.shaker[std::size_t(eighth)], 0.35f, 0.35f});
            for (int eighth : _piece.knocks) Hit(kWood, eighth, 77, 0.11f * part.rhythm, -0.2f);
        }
        ++_bar;
    }

    void Accompany(int eighth, float pitch) {
        const float strength = eighth ? 0.13f : 0.17f;
        Hit(kMarimba, eighth, pitch, strength, -0.35f);
        if (_piece.chime > 0) Hit(kKalimba, eighth, pitch + 12, strength * _piece.chime, -0.35f);
    }

    const Piece& _piece;
    double _eighth;  // seconds
    Wave _wave;
    Dice _hand{5};
    int _bar = 0;
    std::vector<const Harmony*> _harmonies;
};

}  // namespace

Wave Play(const Piece& piece) { return Player(piece).Play(); }

}  // namespace sounds
