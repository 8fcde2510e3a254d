// What the game takes from its device: a line of JSON with megabytes of memory and the bytes of each saved file.
#pragma once

#include <cstddef>
#include <string>

namespace workbench {

std::size_t ResidentBytes();  // of the main memory that the program takes
std::string Usage(const std::string& saveFolder);

}  // namespace workbench
