#include "engine/physics/Collider.h"

#include <algorithm>

#include <box2d/box2d.h>

#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"

namespace engine {

template <>
const EnumNames<ColliderShape>& NamesOf<ColliderShape>() {
    static const EnumNames<ColliderShape> names{
        {"circle", ColliderShape::Circle}, {"box", ColliderShape::Box}, {"hollow", ColliderShape::Hollow}};
    return names;
}

static const auto type = Describe<Collider>("Collider")
                             .Field("shape", &Collider::shape)
                             .Field("offset", &Collider::offset)
                             .Field("size", &Collider::size)
                             .Field("points", &Collider::points)
                             .Field("bounce", &Collider::bounce)
                             .Field("friction", &Collider::friction)
                             .Field("trigger", &Collider::isTrigger);

void Collider::Enabled() { PhysicsWorld::Change(*this); }
void Collider::Disabled() { PhysicsWorld::Change(*this); }

// The line stops whoever comes from its right, so it has to run clockwise around those inside.
static void RunClockwise(std::vector<b2Vec2>& line) {
    float area = 0;
    for (std::size_t i = 0; i < line.size(); ++i) area += b2Cross(line[i], line[(i + 1) % line.size()]);
    if (area > 0) std::ranges::reverse(line);
}

void Collider::AddTo(b2Body& solid, const Placement& toSolid) const {
    const RectLayout* rect = Rect();
    const Vec2 extent = size == Vec2() && rect ? rect->Size() : size;
    const Vec2 middle = (rect ? rect->LocalRect().Center() : Vec2()) + offset;
    const auto place = [&](Vec2 point) {
        const Vec2 there = toSolid * (middle + point);
        return b2Vec2(there.x, there.y);
    };

    b2FixtureDef definition;
    definition.density = 1;
    definition.restitution = bounce;
    definition.friction = friction;
    definition.isSensor = isTrigger;
    definition.userData.pointer = reinterpret_cast<std::uintptr_t>(this);
    const auto add = [&](const b2Shape& made) {
        definition.shape = &made;
        solid.CreateFixture(&definition);
    };
    if (shape == ColliderShape::Hollow) {
        std::vector<b2Vec2> line;
        for (const Vec2 point : points) line.push_back(place(point));
        if (line.size() < 3) return;
        RunClockwise(line);
        b2ChainShape chain;
        chain.CreateLoop(line.data(), int(line.size()));
        add(chain);
    } else if (std::min(extent.x, extent.y) < 1) {
        return;  // too small to be met
    } else if (shape == ColliderShape::Circle) {
        b2CircleShape circle;
        circle.m_p = place({});
        circle.m_radius = std::min(extent.x, extent.y) / 2 * Vec2{toSolid.a, toSolid.b}.Length();
        add(circle);
    } else {
        const Vec2 half = extent / 2;
        const b2Vec2 corners[]{place(-half), place({half.x, -half.y}), place(half), place({-half.x, half.y})};
        b2PolygonShape box;
        box.Set(corners, 4);
        add(box);
    }
}

}  // namespace engine
