#include "game/framework/util/UrlText.h"

#include <cctype>

#include <fmt/format.h>

namespace Taplo {

std::string UrlEscaped(std::string_view text) {
    std::string escaped;
    for (const unsigned char letter : text)
        escaped += std::isalnum(letter) || letter == '@' || letter == '.' || letter == '-' ? std::string(1, char(letter))
                                                                                           : fmt::format("%{:02X}", letter);
    return escaped;
}

}  // namespace Taplo
