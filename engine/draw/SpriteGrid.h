// Where the visible parts of a picture lie when it fills a rectangle: one part, or the nine of a sliced one,
// whose corners keep their size.
#pragma once

#include <array>

#include "engine/core/Math.h"
#include "engine/draw/SoftQuad.h"
#include "engine/draw/Sprite.h"

namespace engine {

class SpriteGrid {
public:
    SpriteGrid(const Sprite& sprite, const Box& rect, bool isSliced);

    struct Part {
        Box place;  // in the rectangle's space
        Box uv;     // y down
        Ends ends;
    };
    // Calls draw(part) for each that is not empty, from the bottom left.
    template <class Draw>
    void ForEach(Draw draw) const {
        const Box whole = Visible();
        for (int row = 0; row < _y.parts; ++row)
            for (int column = 0; column < _x.parts; ++column) {
                Part part{{{_x.place[column], _y.place[row]}, {_x.place[column + 1], _y.place[row + 1]}},
                          {{_x.uv[column], _y.uv[row + 1]}, {_x.uv[column + 1], _y.uv[row]}},
                          {}};
                part.ends = {part.place.min.x == whole.min.x, part.place.min.y == whole.min.y, part.place.max.x == whole.max.x,
                             part.place.max.y == whole.max.y};
                if (part.place.Width() > 0 && part.place.Height() > 0) draw(part);
            }
    }
    // All parts together: the rectangle without the picture's clear edges.
    Box Visible() const { return {{_x.place[0], _y.place[0]}, {_x.place[_x.parts], _y.place[_y.parts]}}; }

private:
    // The lines between the parts in one direction.
    struct Lines {
        int parts = 1;
        std::array<float, 4> place{}, uv{};
    };
    Lines _x, _y;
};

}  // namespace engine
