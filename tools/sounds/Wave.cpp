#include "tools/sounds/Wave.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <fstream>
#include <numbers>
#include <stdexcept>

namespace sounds {

namespace {

// A filter of second order: what ears make less of, and what they make more of.
struct Filter {
    double b0, b1, b2, a1, a2;
    double z1 = 0, z2 = 0;
    double operator()(double in) {
        const double out = b0 * in + z1;
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return out;
    }
};

double Decibels(double energy) { return 10 * std::log10(std::max(energy, 1e-12)) - 0.691; }

// Eight delays that feed each other. High notes die away sooner, as they do between wooden walls.
class Room {
public:
    explicit Room(float seconds) {
        for (std::size_t i = 0; i < kDelays.size(); ++i) {
            _lines[i].assign(kDelays[i], 0);
            _keep[i] = std::pow(10.0f, -3.0f * float(kDelays[i]) / (seconds * kRate));
        }
    }
    void Step(float& left, float& right) {
        std::array<float, 8> out;
        float sum = 0;
        for (std::size_t i = 0; i < out.size(); ++i) {
            _soft[i] += 0.45f * (_lines[i][_places[i]] * _keep[i] - _soft[i]);
            sum += out[i] = _soft[i];
        }
        for (std::size_t i = 0; i < out.size(); ++i) {
            _lines[i][_places[i]] = (i % 2 ? right : left) + out[i] - sum / 4;
            _places[i] = (_places[i] + 1) % kDelays[i];
        }
        left = (out[0] + out[2] - out[4] + out[6]) / 2;
        right = (out[1] + out[3] - out[5] + out[7]) / 2;
    }

private:
    static constexpr std::array<std::size_t, 8> kDelays{887, 1013, 1259, 1423, 1613, 1823, 2053, 2293};
    std::array<std::vector<float>, 8> _lines;
    std::array<std::size_t, 8> _places{};
    std::array<float, 8> _keep{}, _soft{};
};

}  // namespace

Wave::Wave(double seconds, bool isRound) : left(std::size_t(seconds * kRate)), right(left.size()), _isRound(isRound) {}

void Wave::Add(std::size_t at, float value, float pan) {
    if (at >= Size()) {
        if (!_isRound) return;
        at %= Size();
    }
    const float angle = (pan + 1) * std::numbers::pi_v<float> / 4;
    left[at] += value * std::cos(angle);
    right[at] += value * std::sin(angle);
}

void Wave::AddRoom(float share, float seconds) {
    Room room(seconds);
    // The first time round fills the room of a round wave.
    for (int pass = _isRound ? 0 : 1; pass < 2; ++pass)
        for (std::size_t i = 0; i < Size(); ++i) {
            float l = left[i], r = right[i];
            room.Step(l, r);
            if (pass == 0) continue;
            left[i] += share * l;
            right[i] += share * r;
        }
}

void Wave::Trim() {
    constexpr std::size_t kFade = kRate / 20;
    const float silence = Peak() / 300;
    std::size_t end = Size();
    while (end > kFade && std::abs(left[end - 1]) < silence && std::abs(right[end - 1]) < silence) --end;
    left.resize(end);
    right.resize(end);
    for (std::size_t i = 0; i < kFade; ++i) {
        const float part = 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * float(i) / kFade);
        left[end - 1 - i] *= part;
        right[end - 1 - i] *= part;
    }
}

void Wave::Scale(float factor) {
    for (auto* ear : {&left, &right})
        for (float& value : *ear) value *= factor;
}

float Wave::Peak() const {
    float peak = 0;
    for (auto* ear : {&left, &right})
        for (float value : *ear) peak = std::max(peak, std::abs(value));
    return peak;
}

// The weighting is that of ITU-R BS.1770, for 44100 samples a second.
std::vector<float> Wave::Energies(int length) const {
    const int step = length / 4;
    std::vector<double> steps(Size() / std::size_t(step) + 4);
    for (auto* ear : {&left, &right}) {
        Filter shelf{1.5308412, -2.6509800, 1.1690790, -1.6636551, 0.7125954};
        Filter low{1, -2, 1, -1.9891697, 0.9891990};
        for (std::size_t i = 0; i < Size(); ++i) {
            const double heard = low(shelf((*ear)[i]));
            steps[i / std::size_t(step)] += heard * heard;
        }
    }
    std::vector<float> energies;
    for (std::size_t i = 0; i + 3 < steps.size(); ++i)
        energies.push_back(float((steps[i] + steps[i + 1] + steps[i + 2] + steps[i + 3]) / length));
    return energies;
}

float Wave::LoudestMoment() const { return float(Decibels(std::ranges::max(Energies(kRate / 5)))); }

float Wave::Loudness() const {
    const auto energies = Energies(kRate * 2 / 5);
    const auto meanAbove = [&](double floor) {
        double sum = 0;
        int count = 0;
        for (float energy : energies)
            if (Decibels(energy) > floor) sum += energy, ++count;
        return Decibels(sum / std::max(count, 1));
    };
    return float(meanAbove(meanAbove(-70) - 10));
}

void Wave::Save(const std::string& wavFile) const {
    std::string bytes;
    const auto number = [&](std::uint32_t value, int size) {
        for (; size > 0; --size, value >>= 8) bytes += char(value);
    };
    const auto dataSize = std::uint32_t(Size() * 4);
    bytes += "RIFF";
    number(36 + dataSize, 4);
    bytes += "WAVEfmt ";
    number(16, 4);
    number(1, 2);
    number(2, 2);
    number(kRate, 4);
    number(kRate * 4, 4);
    number(4, 2);
    number(16, 2);
    bytes += "data";
    number(dataSize, 4);
    for (std::size_t i = 0; i < Size(); ++i)
        for (float value : {left[i], right[i]}) number(std::uint32_t(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767)), 2);
    std::ofstream file(wavFile, std::ios::binary);
    if (!(file << bytes)) throw std::runtime_error(wavFile + " cannot be written");
}

}  // namespace sounds
