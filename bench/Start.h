#pragma once

#include <string>

// Starts the whole game as a player does, and prints when the first picture stands, how long loading holds up
// a frame, and what memory the game takes above an empty window.
void MeasureStart(const std::string& assetFolder);
