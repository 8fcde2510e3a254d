// Drawings turned into pixels.
#pragma once

#include "tools/asset_builder/Bitmap.h"
#include "tools/asset_builder/Files.h"

namespace builder {

// The letters in drawings come from the font files of this folder and from nowhere else. Before the first drawing.
void UseFonts(const fs::path& folder);

// One pixel for each unit of the drawing, or as large as fits into the given size. A style sheet may colour its classes.
// Throws engine::FileMistake for what the renderer would silently leave out.
Bitmap DrawSvg(const fs::path& file, const fs::path& style = {}, int width = 0, int height = 0);

}  // namespace builder
