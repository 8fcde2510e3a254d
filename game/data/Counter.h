// Counting in the 32 bits that saved numbers have: nothing overflows, and nobody takes more than there is.
#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace Taplo {

struct Counter {
    // Held at the nearest end of what can be stored.
    static constexpr std::int32_t Sum(std::int32_t number, std::int64_t more) {
        constexpr std::int64_t kMin = std::numeric_limits<std::int32_t>::min(), kMax = std::numeric_limits<std::int32_t>::max();
        return std::int32_t(std::clamp(number + std::clamp(more, 2 * kMin, 2 * kMax), kMin, kMax));
    }

    // A counter never falls below 0.
    static constexpr void Add(std::int32_t& counter, std::int64_t more = 1) { counter = std::max(0, Sum(counter, more)); }
    // False, and nothing changes, when there are fewer.
    static constexpr bool Take(std::int32_t& stock, std::int32_t count = 1) {
        if (count < 0 || stock < count) return false;
        stock -= count;
        return true;
    }
    static constexpr std::int32_t Left(std::int32_t all, std::int32_t used) {
        return std::clamp(Sum(all, -std::int64_t(used)), 0, std::max(0, all));
    }
};

}  // namespace Taplo
