#include "game/framework/util/SceneLook.h"

#include <utility>

#include "engine/scene/SceneObject.h"

namespace Taplo {

void LayerUtil::SetLayerRecursive(engine::SceneObject& object, int layer) {
    object.layer = layer;
    for (auto* child : object.Children()) SetLayerRecursive(*child, layer);
}

const std::shared_ptr<const engine::Material>& GrayMaterial::GetGray() {
    static const auto gray = std::make_shared<const engine::Material>(engine::Color(), true);
    return gray;
}

void GrayMaterial::SetMaterial(engine::Graphic& graphic, std::shared_ptr<const engine::Material> material) {
    graphic.material = std::move(material);
}

}  // namespace Taplo
