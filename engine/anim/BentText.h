// Letters with a shape of their own: on an arc, growing out of the ground one after the other, brighter above than below.
// It works on the pictures of whole words, and so for scripts whose letters join.
#pragma once

#include "engine/draw/Text.h"

namespace engine {

class Painter;

struct TextBend {
    float arc = 0;            // degrees from the text's start to its end; positive ones lift the middle
    float sweep = 1;          // how much of it has grown, from the start
    Color color, lowerColor;  // letters of this colour take the other at their feet
};

void PaintBentText(Painter& painter, const TextLayout& text, const Placement& place, const Color& tint, const TextBend& bend);

}  // namespace engine
