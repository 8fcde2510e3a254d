#include "game/rewards/ActivityBox.h"

#include "engine/scene/ComponentType.h"

namespace Taplo {

static const auto type = engine::Describe<ActivityBox>("ActivityBox").Is<TimedBox>();

std::string_view ActivityBox::WhyNot() {
    return State() == BoxState::UsedUp ? "You opened all Suitcases. Pls come tomorrow." : "Please wait. It's still in countdown.";
}

}  // namespace Taplo
