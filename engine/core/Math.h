// Vectors, colours, rectangles and placements. Lengths are canvas units, y points up, angles are degrees.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

namespace engine {

inline constexpr float kPi = 3.14159265358979f;
inline float Radians(float degrees) { return degrees * (kPi / 180.0f); }
inline float Degrees(float radians) { return radians * (180.0f / kPi); }
inline float Lerp(float a, float b, float t) { return a + (b - a) * t; }

struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 operator*(float s) const { return {x * s, y * s}; }
    Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    Vec2 operator/(float s) const { return {x / s, y / s}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    bool operator==(const Vec2&) const = default;
    float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    Vec3() = default;
    Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

    Vec2 XY() const { return {x, y}; }
    Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator-() const { return {-x, -y, -z}; }
    Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    bool operator==(const Vec3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

inline float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

// Four plain numbers: what a tween interpolates.
struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;

    Vec4 operator+(Vec4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    Vec4 operator-(Vec4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    Vec4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    bool operator==(const Vec4&) const = default;
};

// Red, green, blue and alpha from 0 to 1, not premultiplied.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color Hex(std::uint32_t rgb, float alpha = 1) {
        return {float((rgb >> 16) & 255) / 255, float((rgb >> 8) & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Color Gray() const {  // as light as it looks
        const float light = 0.3f * r + 0.59f * g + 0.11f * b;
        return {light, light, light, a};
    }
    Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    bool operator==(const Color&) const = default;
};

inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t)}; }
inline Color Lerp(const Color& a, const Color& b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

struct Box {
    Vec2 min, max;

    static Box At(Vec2 corner, Vec2 size) { return {corner, corner + size}; }
    static Box Around(Vec2 center, Vec2 size) { return {center - size * 0.5f, center + size * 0.5f}; }
    static Box Holding(const std::array<Vec2, 4>& points) {
        const auto [left, right] = std::minmax({points[0].x, points[1].x, points[2].x, points[3].x});
        const auto [bottom, top] = std::minmax({points[0].y, points[1].y, points[2].y, points[3].y});
        return {{left, bottom}, {right, top}};
    }

    Vec2 Size() const { return max - min; }
    float Width() const { return max.x - min.x; }
    float Height() const { return max.y - min.y; }
    Vec2 Center() const { return (min + max) * 0.5f; }
    bool Contains(Vec2 p) const { return p.x >= min.x && p.x < max.x && p.y >= min.y && p.y < max.y; }
    bool Touches(const Box& o) const { return min.x < o.max.x && o.min.x < max.x && min.y < o.max.y && o.min.y < max.y; }
    Box Common(const Box& o) const {
        const Vec2 low{std::max(min.x, o.min.x), std::max(min.y, o.min.y)};
        return {low, {std::max(low.x, std::min(max.x, o.max.x)), std::max(low.y, std::min(max.y, o.max.y))}};
    }
    bool operator==(const Box&) const = default;
};

// A rotation in space. Euler angles turn about z first, then x, then y.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    static Quat FromEuler(Vec3 degrees);
    static Quat LookAt(Vec3 forward, Vec3 up = {0, 1, 0});
    Vec3 Euler() const;
    Quat Inverse() const { return {-x, -y, -z, w}; }
    Quat operator*(const Quat& o) const;
    Vec3 operator*(Vec3 v) const;
    static Quat BlendNormalised(const Quat& a, const Quat& b, float t);
};

// Where something lies in the plane: x' = a·x + c·y + tx, y' = b·x + d·y + ty.
struct Placement {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    // Turns about x and y show as the foreshortening that a camera without perspective sees.
    static Placement Of(Vec2 position, Vec3 eulerDegrees, Vec2 scale);

    Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // Where the box's corners come to lie: bottom left, top left, top right, bottom right.
    std::array<Vec2, 4> operator*(const Box& box) const {
        return {*this * box.min, *this * Vec2{box.min.x, box.max.y}, *this * box.max, *this * Vec2{box.max.x, box.min.y}};
    }
    Placement operator*(const Placement& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
                b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    // The identity for a placement that is flattened to a line.
    Placement Inverse() const;
    Vec2 Position() const { return {tx, ty}; }
};

// Column by column, for the few places that need a projection in space.
struct Mat4 {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Mat4 Orthographic(float left, float right, float bottom, float top, float zNear, float zFar);
    static Mat4 Translation(Vec3 offset);
    Mat4 operator*(const Mat4& o) const;
    Vec4 operator*(Vec4 v) const;
};

}  // namespace engine
