// Texts as the bytes of UTF-16, the lower byte of each unit first.
#pragma once

#include <string>
#include <string_view>

namespace Taplo {

struct StringBytes {
    static std::string ToBytes(std::string_view text);
    static std::string FromBytes(std::string_view bytes);  // throws std::invalid_argument when half a unit is left over
};

}  // namespace Taplo
