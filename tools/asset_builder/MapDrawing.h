// The maps of the levels are drawn with letters and turned into the numbers that the game reads.
//
//     # Little house
//     ....[]....
//     ..[][][]..
//     [][][][][]
//     ..[]..[]..
//
//     [][][][]
//
// [] is a tile and .. a gap as wide; a single . moves by half a tile. Each block is a layer, the lowest first, and lies
// with its middle on the middle of the board: of two layers that differ by one line or column, the upper one covers the
// corners of the lower one's tiles. None lies exactly on a tile of the layer below.
//
// A map is at most 7 tiles wide and high, and the number of its tiles is a multiple of three.
//
// A map that comes again has left and right exchanged. One that shows a letter says "never mirrored" in a line of its own.
#pragma once

#include <string>

#include "tools/asset_builder/Files.h"

namespace builder {

// Throws std::runtime_error with the file and what is wrong in it, also when players would dislike the map.
std::string MapFromDrawing(const fs::path& file);

}  // namespace builder
