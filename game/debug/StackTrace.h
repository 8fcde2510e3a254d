// Which functions the current thread is in, the innermost first: a line for each.
#pragma once

#include <string>

namespace Taplo {

std::string StackTrace();

}  // namespace Taplo
