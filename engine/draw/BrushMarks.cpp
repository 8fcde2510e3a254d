#include "engine/draw/BrushMarks.h"

#include <algorithm>
#include <cmath>

namespace engine {

void BrushMarks::Begin(const Box& surface, float radius) {
    constexpr std::size_t kUsual = 4096;  // marks
    _surface = surface;
    _radius = radius;
    _step = std::max(radius * 0.5f, 1.0f);
    _grid = std::max(radius * 0.3f, 1.0f);
    _marks.clear();
    _marks.reserve(kUsual);
    _columns = int(std::ceil(surface.Width() / _grid));
    _rows = int(std::ceil(surface.Height() / _grid));
    _isCovered.assign(std::size_t(_columns * _rows), false);
    _covered = 0;
}

void BrushMarks::Stroke(Vec2 from, Vec2 to) {
    constexpr float kGoldenAngle = 137.5f;
    const Vec2 way = to - from;
    const int steps = std::max(int(std::ceil(way.Length() / _step)), 1);
    const float ahead = Degrees(std::atan2(way.y, way.x));
    const bool goesOn = !_marks.empty() && _marks.back().at == from;
    for (int i = 1; i <= steps; ++i) {
        const bool isSlice = i < steps && (i > 1 || goesOn);
        const float turn = isSlice ? ahead + 180.0f * float(i % 2) : std::fmod(float(_marks.size()) * kGoldenAngle, 360.0f);
        Add({from + way * (float(i) / float(steps)), turn, isSlice});
    }
}

void BrushMarks::Add(const Mark& mark) {
    const Vec2 reach{_radius, _radius};
    if (!Box{_surface.min - reach, _surface.max + reach}.Contains(mark.at)) return;
    if (!_marks.empty() && (_marks.back().at - mark.at).Length() < _step / 8) return;  // a slow finger leaves no pile
    _marks.push_back(mark);
    Cover(mark.at);
}

void BrushMarks::Cover(Vec2 at) {
    const auto first = [&](float from) { return std::max(int(std::ceil((from - _radius) / _grid - 0.5f)), 0); };
    const auto last = [&](float from, int count) { return std::min(int((from + _radius) / _grid - 0.5f), count - 1); };
    const Vec2 middle = at - _surface.min;
    for (int row = first(middle.y); row <= last(middle.y, _rows); ++row)
        for (int column = first(middle.x); column <= last(middle.x, _columns); ++column) {
            const Vec2 point{(float(column) + 0.5f) * _grid, (float(row) + 0.5f) * _grid};
            auto isCovered = _isCovered[std::size_t(row * _columns + column)];
            if (isCovered || (point - middle).Length() > _radius) continue;
            isCovered = true;
            ++_covered;
        }
}

float BrushMarks::Share() const { return _isCovered.empty() ? 0 : float(_covered) / float(_isCovered.size()); }

}  // namespace engine
