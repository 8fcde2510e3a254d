#include "engine/physics/Collider.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/ComponentType.h"

namespace engine {

template <>
const EnumNames<ColliderShape>& NamesOf<ColliderShape>() {
    static const EnumNames<ColliderShape> names{{"circle", ColliderShape::Circle}, {"box", ColliderShape::Box}};
    return names;
}

static const auto type = Describe<Collider>("Collider")
                             .Field("shape", &Collider::shape)
                             .Field("offset", &Collider::offset)
                             .Field("size", &Collider::size)
                             .Field("bounce", &Collider::bounce)
                             .Field("trigger", &Collider::isTrigger);

void Collider::Enabled() {
    _inside.clear();
    PhysicsWorld::Get().Join(*this);
}

}  // namespace engine
