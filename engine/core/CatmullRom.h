// A smooth curve through any number of points: between each two of them runs a piece that their neighbours bend.
#pragma once

namespace engine {

// The piece from b (at 0) to c (at 1). The curve comes from a and goes on to d.
template <class Vector>
Vector CatmullRom(const Vector& a, const Vector& b, const Vector& c, const Vector& d, float at) {
    return (b * 2 + (c - a) * at + (a * 2 - b * 5 + c * 4 - d) * (at * at) + (b * 3 - a - c * 3 + d) * (at * at * at)) * 0.5f;
}

}  // namespace engine
