// How often a test repeats what it does: a little in every run, for long with ./test --long. The sanitizers take six times as
// long for everything, so a tenth has to do for them.
//
//     for (int boards = Soak::Rounds(20, 10'000); boards > 0; --boards) ...
#pragma once

#include <algorithm>
#include <cstdlib>

struct Soak {
    static bool IsLong() { return std::getenv("PLUMORA_LONG"); }
    static int Rounds(int usual, int many) {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
        many = std::max(usual, many / 10);
#endif
        return IsLong() ? many : usual;
    }
};
