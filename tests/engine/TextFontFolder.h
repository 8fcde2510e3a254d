// The game's fonts for tests, installed where the asset builder has them when they are not there yet.
#pragma once

#include <cstdlib>
#include <string>

inline std::string TextFontFolder() {
    static const bool isThere = std::system("tools/fonts/install build/assets/fonts") == 0;
    return isThere ? "build/assets/fonts" : "";
}
