// A value as it may stand in an address, whatever it holds.
#pragma once

#include <string>
#include <string_view>

namespace Taplo {

std::string UrlEscaped(std::string_view text);

}  // namespace Taplo
