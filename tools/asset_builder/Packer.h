// Finds places for rectangles on the smallest sheet that holds them all.
#pragma once

#include <optional>
#include <vector>

#include "tools/asset_builder/Bitmap.h"

namespace builder {

struct Sheet {
    int width = 0, height = 0;
    std::vector<Area> places;  // in the order of the sizes
};

// Nothing when they do not fit into a square of that side. Only width and height of the sizes are read.
std::optional<Sheet> Pack(const std::vector<Area>& sizes, int largestSide);

}  // namespace builder
