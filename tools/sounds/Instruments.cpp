/*
 * Mixes synthesised sounds straight into a Wave. Strike sums a few decaying sines for a note and,
 * if the instrument has a knock, hands a short burst to Stroke, which sweeps a resonant filter
 * over noise from a Dice. Nothing is kept between calls. Step turns scale numbers into the pitches
 * that a Note takes.
 */
#include "tools/sounds/Instruments.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sounds {

const Instrument kMarimba{{{1, 1, 1.1f}, {4, 0.26f, 0.35f}, {9.6f, 0.07f, 0.1f}}, 0.002f, 0.05f};
const Instrument kKalimba{{{1, 1, 1.7f}, {2, 0.14f, 1}, {5.4f, 0.12f, 0.2f}, {8.9f, 0.05f, 0.08f}}, 0.0015f, 0.03f};
const Instrument kGlockenspiel{{{1, 1, 2.2f}, {2.76f, 0.2f, 0.9f}, {5.4f, 0.06f, 0.3f}}, 0.0015f, 0.01f};
const Instrument kGlass{{{1, 1, 0.9f}, {2.32f, 0.3f, 0.5f}, {4.25f, 0.14f, 0.25f}, {6.63f, 0.06f, 0.15f}}, 0.0015f, 0.01f};
const Instrument kWood{{{1, 1, 0.14f}, {2.42f, 0.35f, 0.08f}, {4.1f, 0.14f, 0.05f}}, 0.001f, 0.12f};
const Instrument kDrop{{{1, 1, 0.3f}, {2, 0.12f, 0.15f}}, 0.003f, 0, -9};
const Instrument kBass{{{1, 1, 1.6f}, {2, 0.5f, 0.9f}, {3, 0.2f, 0.6f}}, 0.008f, 0.02f};
const Instrument kPad{{{1, 1, 5}, {1.003f, 0.8f, 5}, {2, 0.1f, 3}}, 0.9f};

namespace {

constexpr float kTau = 2 * std::numbers::pi_v<float>;
// exp(-6.9) is about 0.001, so a tone is 60 dB down once its seconds have passed.
constexpr float kSixtyDecibels = 6.9f;

std::size_t Sample(double seconds) { return std::size_t(std::max(0.0, seconds) * kRate); }

}  // namespace

void Strike(Wave& wave, const Instrument& instrument, Note note) {
    const std::size_t start = Sample(note.at);
    const float hertz = 440 * std::exp2((note.pitch - 69) / 12);
    // About 1 at pitch 72; an octave lower rings 1.41 times as long, an octave higher 0.71 times.
    const float ringing = std::sqrt(523 / hertz);
    for (const Tone& tone : instrument.tones) {
        if (hertz * tone.ratio > 15000) continue;
        const float seconds = tone.seconds * ringing, end = seconds + instrument.attack;
        float phase = 0;
        for (std::size_t i = 0; i < Sample(end); ++i) {
            const float time = float(i) / kRate;
            const float rise = time < instrument.attack ? 0.5f - 0.5f * std::cos(kTau / 2 * time / instrument.attack) : 1;
            // Fades the last 20 ms to zero, so that the cut does not click.
            const float rest = std::min(1.0f, (end - time) / 0.02f);
            const float bent = instrument.bend * std::exp(-time / 0.03f);
            // Summed sample by sample because the frequency changes during the glide; time
            // multiplied by the current frequency would give a wrong pitch.
            phase += kTau * hertz * tone.ratio * std::exp2(bent / 12) / kRate;
            if (phase > kTau) phase -= kTau;
            const float level = tone.level * rise * rest * std::exp(-kSixtyDecibels * time / seconds);
            wave.Add(start + i, note.strength * level * std::sin(phase), note.pan);
        }
    }
    if (instrument.knock > 0)
        Stroke(wave, {note.at, 0.02f, hertz * 3, hertz * 2, instrument.knock * note.strength * 4, 0.1f, note.pan});
}

void Stroke(Wave& wave, Brush brush) {
    const std::size_t start = Sample(brush.at), count = Sample(brush.seconds);
    float low = 0, band = 0;
    Dice noise{unsigned(start) + 1};
    for (std::size_t i = 0; i < count; ++i) {
        const float part = float(i) / float(count);
        const float hertz = brush.fromHertz * std::pow(brush.toHertz / brush.fromHertz, part);
        const float tune = 2 * std::sin(kTau / 2 * std::min(hertz, 7000.0f) / kRate);
        const float high = noise.Around(0, 1) - low - 0.7f * band;
        // band comes first: low needs its new value, and high the old values of both.
        band += tune * high;
        low += tune * band;
        const float swell = part < brush.peak ? part / brush.peak : (1 - part) / (1 - brush.peak);
        wave.Add(start + i, brush.strength * 0.5f * swell * swell * band, brush.pan);
    }
}

float Step(int step) {
    constexpr int kScale[]{0, 2, 4, 7, 9};
    // Division rounds towards zero, hence the -4 below zero: step -1 gives octave -1 and index 4,
    // so 65 - 12 + 9 = 62.
    const int octave = step >= 0 ? step / 5 : (step - 4) / 5;
    return float(65 + 12 * octave + kScale[step - 5 * octave]);
}

}  // namespace sounds
