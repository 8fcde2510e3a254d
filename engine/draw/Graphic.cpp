#include "engine/draw/Graphic.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"

namespace engine {

namespace {
const auto type = Describe<Graphic>("Graphic").Field("color", &Graphic::color).Field("touchable", &Graphic::isTouchable);
}  // namespace

bool Graphic::IsHit(Vec2 world) const { return Rect() && Rect()->ContainsWorld(world); }

Box Graphic::WorldBounds() const {
    if (Rect()) return Box::Holding(Rect()->WorldCorners());
    Vec2 position = Object().World().Position();
    return {position, position};
}

}  // namespace engine
