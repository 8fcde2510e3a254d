// Cannot be seen, but takes or blocks the taps in its rectangle.
#pragma once

#include "engine/ui/Image.h"

namespace Taplo {

class Empty4Raycast : public engine::TouchArea {};

}  // namespace Taplo
