#include "game/toolbox/effects/GameCamera.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/draw/Camera.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Screen.h"

namespace Taplo {

static const auto type = engine::Describe<GameCamera>("GameCamera").Field("board", &GameCamera::board);

void GameCamera::Started() {
    engine::Camera* camera = engine::Camera::Main();
    if (!board || !camera) return engine::LogError("'{}' lacks a board or a camera", Object().Name());
    const engine::Vec2 pixels = engine::The<engine::Screen>().pixels;
    const engine::Vec2 view = board->WorldBounds().Size() * engine::Vec2(6.7f, 14);
    camera->orthographicSize = std::max(view.y, view.x * pixels.y / pixels.x) / 2;
}

}  // namespace Taplo
