// A smooth way through a few places. Two of them give the straight line between them, at an even pace.
#pragma once

#include <span>
#include <vector>

#include "engine/core/Math.h"

namespace Taplo {

struct CatmullRomUtil {
    // As many places as `samples` for each given one. The first given place is not among them, the last one is.
    // Throws std::out_of_range for less than two places.
    static std::vector<engine::Vec3> SamplePath(std::span<const engine::Vec3> path, int samples);

    // The places with one more at each end, which decide how the way begins and ends.
    static std::vector<engine::Vec3> BuildControlPoints(std::span<const engine::Vec3> path);
    static engine::Vec3 Interpolate(std::span<const engine::Vec3> controls, float part);  // 0 to 1 over the whole way
};

}  // namespace Taplo
