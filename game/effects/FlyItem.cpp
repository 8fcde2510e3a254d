#include "game/effects/FlyItem.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Image.h"

namespace Taplo {

static const auto type = engine::Describe<FlyItem>("FlyItem");

void FlyItem::Created() { _image = Get<engine::Image>(); }

void FlyItem::SetIcon(engine::SpritePtr icon) {
    _image->SetEnabled(icon != nullptr);
    _image->SetSprite(std::move(icon));
}

void FlyItem::ResetColor() { _image->color = {}; }

}  // namespace Taplo
