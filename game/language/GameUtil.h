// Numbers as the pages show them, in the player's language, and the question whether the screen is a tall one.
#pragma once

#include <cstdint>
#include <string>

namespace Taplo {

struct GameUtil {
    // Diamonds are a play currency: the number alone. "12,345"
    static std::string FormatDiamond(std::int64_t diamonds);
    static std::string FormatDiamond(std::int64_t least, std::int64_t most);  // "3,500–4,000"
    // "1000", but "1.5K" and "2.35M" above that.
    static std::string FormatCount(std::int64_t count);
    static std::string FormatClock(std::int64_t seconds);  // "04:05", "12:04:05"
    static std::string IntToText(std::int64_t value) { return std::to_string(value); }

    static bool IsTallScreen();  // more than twice as high as wide
};

}  // namespace Taplo
