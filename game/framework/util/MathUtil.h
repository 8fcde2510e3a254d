// Random numbers from the game's one source of chance, and powers.
#pragma once

#include <cmath>
#include <span>

#include "engine/core/Random.h"

namespace Taplo {

struct MathUtil {
    // Both ends are included.
    static float Random(float min, float max) { return Chance().Between(min, max); }
    static float Random(double min, double max) { return Random(float(min), float(max)); }
    static int Random(int min, int max) { return int(Chance().Whole(min, max)); }
    static int Random(std::span<const int> values) { return values[std::size_t(Random(0, int(values.size()) - 1))]; }

    // In single precision: powers of ten are exact up to the tenth.
    static double Pow(double x, double y) { return std::pow(float(x), float(y)); }
    // One whole number of 0 to 100 has to lie below p: 100 succeeds 100 times in 101, more than 100 always.
    static bool PercentChance(double p) { return Random(0, 100) < p; }

private:
    static engine::Random& Chance() { return engine::The<engine::Random>(); }
};

}  // namespace Taplo
