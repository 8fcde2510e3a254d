// Brings lists into random order.
#pragma once

#include <span>
#include <vector>

#include "engine/core/Random.h"

namespace Taplo {

struct ListShuffle {
    // In place; every order is equally likely.
    template <class T>
    static std::vector<T>& Shuffle(std::vector<T>& list) {
        engine::The<engine::Random>().Shuffle(std::span<T>(list));
        return list;
    }
    template <class T>
    static std::vector<T> ShuffledCopy(std::vector<T> list) {
        Shuffle(list);
        return list;
    }
};

}  // namespace Taplo
