#include "engine/core/Random.h"

#include <bit>
#include <cmath>

namespace engine {

// xoshiro256**, seeded through splitmix64, as its authors recommend.
void Dice::Seed(std::uint64_t seed) {
    for (auto& word : _state) {
        std::uint64_t z = seed += 0x9e3779b97f4a7c15;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
        z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
        word = z ^ (z >> 31);
    }
}

std::uint64_t Dice::operator()() {
    const std::uint64_t drawn = std::rotl(_state[1] * 5, 7) * 9;
    const std::uint64_t shifted = _state[1] << 17;
    _state[2] ^= _state[0];
    _state[3] ^= _state[1];
    _state[1] ^= _state[2];
    _state[0] ^= _state[3];
    _state[2] ^= shifted;
    _state[3] = std::rotl(_state[3], 45);
    return drawn;
}

double Dice::Unit() { return double((*this)() >> 11) * 0x1p-53; }

std::int64_t Dice::Whole(std::int64_t low, std::int64_t high) {
    if (low > high) std::swap(low, high);
    const std::uint64_t count = std::uint64_t(high) - std::uint64_t(low) + 1;
    if (count == 0) return std::int64_t((*this)());    // every number there is
    const std::uint64_t unfair = (0 - count) % count;  // so many draws would favour the low results
    std::uint64_t drawn;
    do drawn = (*this)();
    while (drawn < unfair);
    return std::int64_t(std::uint64_t(low) + drawn % count);
}

float Dice::Between(float low, float high) {
    constexpr std::uint64_t kSteps = (1 << 24) - 1;
    return std::lerp(low, high, float((*this)() >> 40) / float(kSteps));
}

}  // namespace engine
