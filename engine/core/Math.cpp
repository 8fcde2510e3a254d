#include "engine/core/Math.h"

namespace engine {

namespace {

Vec3 Normalised(Vec3 v) {
    const float length = v.Length();
    return length > 0 ? v * (1 / length) : v;
}

Quat Turn(Vec3 axis, float degrees) {
    const float half = Radians(degrees) / 2;
    const Vec3 part = axis * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

// The rotation that takes the three axes to these directions, which are of length 1 and at right angles.
Quat FromAxes(Vec3 x, Vec3 y, Vec3 z) {
    const float w = std::sqrt(std::max(0.0f, 1 + x.x + y.y + z.z)) / 2;
    const float i = std::sqrt(std::max(0.0f, 1 + x.x - y.y - z.z)) / 2;
    const float j = std::sqrt(std::max(0.0f, 1 - x.x + y.y - z.z)) / 2;
    const float k = std::sqrt(std::max(0.0f, 1 - x.x - y.y + z.z)) / 2;
    // The largest of the four is exact; the others follow from it with their signs.
    if (w >= std::max({i, j, k})) return {(y.z - z.y) / (4 * w), (z.x - x.z) / (4 * w), (x.y - y.x) / (4 * w), w};
    if (i >= std::max(j, k)) return {i, (x.y + y.x) / (4 * i), (z.x + x.z) / (4 * i), (y.z - z.y) / (4 * i)};
    if (j >= k) return {(x.y + y.x) / (4 * j), j, (y.z + z.y) / (4 * j), (z.x - x.z) / (4 * j)};
    return {(z.x + x.z) / (4 * k), (y.z + z.y) / (4 * k), k, (x.y - y.x) / (4 * k)};
}

}  // namespace

Quat Quat::FromEuler(Vec3 degrees) {
    return Turn({0, 1, 0}, degrees.y) * Turn({1, 0, 0}, degrees.x) * Turn({0, 0, 1}, degrees.z);
}

Quat Quat::LookAt(Vec3 forward, Vec3 up) {
    const Vec3 z = Normalised(forward);
    if (z == Vec3()) return {};
    Vec3 x = Normalised(Cross(up, z));
    if (x == Vec3()) x = Normalised(Cross({0, 0, z.y > 0 ? -1.0f : 1.0f}, z));  // looking straight up or down
    return FromAxes(x, Cross(z, x), z);
}

Vec3 Quat::Euler() const {
    const Vec3 forward = *this * Vec3(0, 0, 1);
    const float tilt = std::atan2(-forward.y, std::hypot(forward.x, forward.z));
    if (std::abs(forward.y) > 0.999999f) {  // turns about y and z are the same here: all goes to y
        const Vec3 right = *this * Vec3(1, 0, 0);
        return {Degrees(tilt), Degrees(std::atan2(-right.z, right.x)), 0};
    }
    const Vec3 right = *this * Vec3(1, 0, 0), up = *this * Vec3(0, 1, 0);
    return {Degrees(tilt), Degrees(std::atan2(forward.x, forward.z)), Degrees(std::atan2(right.y, up.y))};
}

Quat Quat::operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x, w * o.z + x * o.y - y * o.x + z * o.w,
            w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Quat::operator*(Vec3 v) const {
    const Vec3 axis{x, y, z};
    const Vec3 across = Cross(axis, v) * 2;
    return v + across * w + Cross(axis, across);
}

Quat Quat::BlendNormalised(const Quat& a, const Quat& b, float t) {
    const bool isFar = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0;  // b and -b are the same turn: take the near one
    const float s = isFar ? -t : t, r = 1 - t;
    const Quat mixed{a.x * r + b.x * s, a.y * r + b.y * s, a.z * r + b.z * s, a.w * r + b.w * s};
    const float length = std::sqrt(mixed.x * mixed.x + mixed.y * mixed.y + mixed.z * mixed.z + mixed.w * mixed.w);
    return length > 0 ? Quat{mixed.x / length, mixed.y / length, mixed.z / length, mixed.w / length} : a;
}

Placement Placement::Of(Vec2 position, Vec3 eulerDegrees, Vec2 scale) {
    if (eulerDegrees == Vec3()) return {scale.x, 0, 0, scale.y, position.x, position.y};
    const Quat turn = Quat::FromEuler(eulerDegrees);
    const Vec3 x = turn * Vec3(scale.x, 0, 0), y = turn * Vec3(0, scale.y, 0);
    return {x.x, x.y, y.x, y.y, position.x, position.y};
}

Placement Placement::Inverse() const {
    const float area = a * d - b * c;
    if (std::abs(area) < 1e-12f) return {};
    return {d / area, -b / area, -c / area, a / area, (c * ty - d * tx) / area, (b * tx - a * ty) / area};
}

Mat4 Mat4::Orthographic(float left, float right, float bottom, float top, float zNear, float zFar) {
    const float width = right - left, height = top - bottom, depth = zFar - zNear;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, -2 / depth, 0,  //
             -(right + left) / width, -(top + bottom) / height, -(zFar + zNear) / depth, 1}};
}

Mat4 Mat4::Translation(Vec3 offset) { return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, offset.x, offset.y, offset.z, 1}}; }

Mat4 Mat4::operator*(const Mat4& o) const {
    Mat4 product;
    for (std::size_t column = 0; column < 4; ++column) {
        for (std::size_t row = 0; row < 4; ++row) {
            float sum = 0;
            for (std::size_t i = 0; i < 4; ++i) sum += m[i * 4 + row] * o.m[column * 4 + i];
            product.m[column * 4 + row] = sum;
        }
    }
    return product;
}

Vec4 Mat4::operator*(Vec4 v) const {
    const auto row = [&](std::size_t r) { return m[r] * v.x + m[4 + r] * v.y + m[8 + r] * v.z + m[12 + r] * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

}  // namespace engine
