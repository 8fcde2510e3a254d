#include "game/ui/widgets/ItemBase.h"

#include <stdexcept>

#include "engine/scene/ComponentType.h"

namespace Taplo {

static const auto type = engine::Describe<ItemBase>("ItemBase").Is<Node>();

int ItemBase::CompareTo(const ItemBase&) const { throw std::logic_error("this kind of item has no order"); }

}  // namespace Taplo
