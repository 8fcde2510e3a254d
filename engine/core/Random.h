// Chance. The same seed gives the same game.
#pragma once

#include <cstdint>
#include <span>
#include <utility>

#include "engine/core/Service.h"

namespace engine {

// Work on another thread throws dice of its own.
class Dice {
public:
    using result_type = std::uint64_t;

    explicit Dice(std::uint64_t seed) { Seed(seed); }

    void Seed(std::uint64_t seed);
    std::uint64_t operator()();  // fits the standard library's distributions too
    static constexpr result_type min() { return 0; }
    static constexpr result_type max() { return ~result_type(0); }

    double Unit();                                            // from 0 up to, not including, 1
    std::int64_t Whole(std::int64_t low, std::int64_t high);  // both ends included
    float Between(float low, float high);                     // both ends included

    template <class T>
    void Shuffle(std::span<T> items) {
        for (std::size_t i = items.size(); i > 1; --i) std::swap(items[i - 1], items[std::size_t(Whole(0, std::int64_t(i) - 1))]);
    }

private:
    std::uint64_t _state[4];
};

// The game's one source of chance.
class Random : public Dice, public Service<Random> {
public:
    using Dice::Dice;
};

}  // namespace engine
