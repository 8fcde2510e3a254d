// Finds places for pictures on as few sheets as possible.
#pragma once

#include <vector>

#include "tools/asset_builder/Bitmap.h"

namespace builder {

struct Sheet {
    struct Spot {
        std::size_t picture;  // its place among the sizes
        int x, y;
    };
    int width = 0, height = 0;
    std::vector<Spot> spots;
};

// No sheet has more pixels than a square of that side, unless a single picture does. What stands together in the sizes lies
// on the same sheet where that costs nothing. Only width and height of the sizes are read.
std::vector<Sheet> Pack(const std::vector<Area>& sizes, int side);

}  // namespace builder
