// What the game takes from its device: a line of JSON with megabytes of memory and the bytes of each saved file.
#pragma once

#include <string>

namespace workbench {

std::string Usage(const std::string& saveFolder);

}  // namespace workbench
