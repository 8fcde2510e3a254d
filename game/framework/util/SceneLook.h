// Layers and materials of scene objects.
#pragma once

#include <memory>

#include "engine/draw/Graphic.h"

namespace Taplo {

struct LayerUtil {
    static void SetLayerRecursive(engine::SceneObject& object, int layer);
};

// Always opaque: the alpha of a given colour is not used.
struct MaterialColor {
    static void SetColor(engine::Material& material, float r, float g, float b) { material.color = {r, g, b, 1}; }
    static void SetColor(engine::Material& material, const engine::Color& color) {
        SetColor(material, color.r, color.g, color.b);
    }
};

// Greys out pictures that stand for something switched off.
struct GrayMaterial {
    static const std::shared_ptr<const engine::Material>& GetGray();  // one for all
    static void SetGray(engine::Graphic& graphic) { SetMaterial(graphic, GetGray()); }
    static void SetMaterial(engine::Graphic& graphic, std::shared_ptr<const engine::Material> material);  // none: as usual
};

}  // namespace Taplo
