// A text without the blanks around it.
#pragma once

#include <algorithm>
#include <string_view>

namespace Taplo {

// A view of the given text, which has to live as long.
inline std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\r\n\v\f";
    text.remove_prefix(std::min(text.size(), text.find_first_not_of(kBlanks)));
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

}  // namespace Taplo
