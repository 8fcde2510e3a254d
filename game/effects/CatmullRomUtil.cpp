#include "game/effects/CatmullRomUtil.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/core/CatmullRom.h"

namespace Taplo {

using engine::Vec3;

std::vector<Vec3> CatmullRomUtil::SamplePath(std::span<const Vec3> path, int samples) {
    const std::vector<Vec3> controls = BuildControlPoints(path);
    const int count = std::max(samples, 0) * int(path.size());
    std::vector<Vec3> places;
    places.reserve(std::size_t(count));
    for (int i = 1; i <= count; ++i) places.push_back(Interpolate(controls, float(i) / float(count)));
    return places;
}

std::vector<Vec3> CatmullRomUtil::BuildControlPoints(std::span<const Vec3> path) {
    if (path.size() < 2) throw std::out_of_range("a way needs two places at least");
    const Vec3 first = path.front(), last = path.back();
    const Vec3 second = path[1], lastButOne = path[path.size() - 2];
    constexpr float kSame = 0.00001f;
    const bool isClosed = (first - last).Length() < kSame;

    std::vector<Vec3> controls;
    controls.reserve(path.size() + 2);
    controls.push_back(isClosed ? lastButOne : first + (first - second));
    controls.insert(controls.end(), path.begin(), path.end());
    controls.push_back(isClosed ? second : last + (last - lastButOne));
    return controls;
}

Vec3 CatmullRomUtil::Interpolate(std::span<const Vec3> controls, float part) {
    const int segments = int(controls.size()) - 3;
    const float way = part * float(segments);
    const int segment = std::min(int(std::floor(way)), segments - 1);
    const Vec3* p = &controls[std::size_t(segment)];
    return engine::CatmullRom(p[0], p[1], p[2], p[3], way - float(segment));
}

}  // namespace Taplo
