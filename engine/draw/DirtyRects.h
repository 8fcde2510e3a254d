// What differs between two frames: a few rectangles of whole pixels, none of which lie over each other. Two bees that fly on
// either side of the screen leave alone what lies between them.
#pragma once

#include <array>
#include <cstddef>
#include <span>

#include "engine/core/Math.h"

namespace engine {

Box Both(const Box& a, const Box& b);  // the smallest one that holds both

class DirtyRects {
public:
    explicit DirtyRects(const Box& window = {}) : _window(window) {}

    void Add(const Box& change);  // counts as far as it lies in the window
    void AddAll() { Add(_window); }
    std::span<const Box> All() const { return std::span(_rects).first(_count); }

private:
    Box _window;
    std::array<Box, 6> _rects;
    std::size_t _count = 0;
};

}  // namespace engine
