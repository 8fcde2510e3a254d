// A figure that players feel, beside what it may be at most.
#pragma once

#include <string>
#include <string_view>

struct Budget {
    std::string_view unit;
    double most;
    int digits = 0;

    // "   1.4 ms", with a mark when it is too much.
    std::string Mark(double value) const;
};

constexpr Budget kOpening{"ms", 2, 1}, kWayToPage{"frames", 6}, kStart{"ms", 4, 1}, kMemory{"MB", 80}, kRest{"% of a core", 10};
