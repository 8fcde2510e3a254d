// Draws by weight, and of different numbers.
#pragma once

#include <stdexcept>
#include <vector>

#include "engine/core/Random.h"

namespace Taplo {

struct RandomUtil {
    // An entry of a map from item to weight, drawn by weight. Throws when the map is empty.
    template <class Map>
    static const typename Map::value_type& WeightedPick(const Map& weights) {
        if (weights.empty()) throw std::invalid_argument("nothing to draw from");
        double rest = 0;
        for (auto& [item, weight] : weights) rest += double(weight);
        rest *= engine::The<engine::Random>().Unit();
        const typename Map::value_type* last = nullptr;
        for (auto& entry : weights) {
            last = &entry;
            if ((rest -= double(entry.second)) < 0) break;
        }
        return *last;
    }

    // Empties the list and fills it with different numbers from min up to, not including, max; at most as many as there are.
    static std::vector<int>& FillDistinctRandom(std::vector<int>& list, int min, int max, int count);
};

}  // namespace Taplo
