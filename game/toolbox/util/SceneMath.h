// Directions and turns in the scene.
#pragma once

#include "engine/core/Math.h"

namespace engine {
class SceneObject;
}

namespace Taplo {

// A direction of another length than 1 is brought to it, unless the caller says that it has it already.
struct VectorProject {
    static engine::Vec3 Project(engine::Vec3 vector, engine::Vec3 direction, bool directionIsUnit = false);
    // The point of the line that is nearest to the given one.
    static engine::Vec3 ProjectToLine(engine::Vec3 point, engine::Vec3 origin, engine::Vec3 direction,
                                      bool directionIsUnit = false);
    static bool IsFinite(engine::Vec3 vector);
};

struct VectorCheck {
    static bool IsFinite(engine::Vec4 vector);
};

enum class Space { World, Local };

struct TransformTurn {
    // A part of the way towards looking in the direction: the last frame's duration times the speed.
    static void RotateTowards(engine::SceneObject& object, engine::Vec3 direction, float speed);
    // Its top points at the target.
    static void PointAt2D(engine::SceneObject& object, engine::Vec3 target, Space space);
};

}  // namespace Taplo
