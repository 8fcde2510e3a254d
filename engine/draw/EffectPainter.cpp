#include "engine/draw/EffectPainter.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/draw/Painter.h"
#include "engine/scene/ComponentType.h"

namespace engine {

static const auto type = Describe<ImageEffect>("ImageEffect").Field("below", &ImageEffect::below);

void EffectPainter::Begin(Painter& painter, const Camera& camera) {
    _effects.clear();
    _next = 0;
    for (auto& component : camera.Object().Components())
        if (auto* effect = dynamic_cast<ImageEffect*>(component.get()); effect && effect->IsActive() && effect->IsAtWork())
            _effects.insert(std::ranges::upper_bound(_effects, effect->below, {}, &ImageEffect::below), effect);
    if (_effects.size() < 2) _sheets[1] = nullptr;
    if (_effects.empty()) return void(_sheets[0] = nullptr);
    OpenSheet(painter);
    painter.Cover(nullptr, camera.background, Blend::None);
}

void EffectPainter::OpenSheet(Painter& painter) {
    auto& sheet = _sheets[_next % 2];
    const Vec2 size = painter.TargetSize();
    GiveSize(sheet, int(size.x), int(size.y));
    painter.BeginTarget(*sheet, painter.View(), false);
}

void EffectPainter::ShowDue(Painter& painter, int order) {
    while (IsDue(order)) {
        const Texture& picture = *_sheets[_next % 2];
        ImageEffect& effect = *_effects[_next++];
        painter.EndTarget();
        if (_next < _effects.size()) OpenSheet(painter);
        effect.Show(painter, picture);
    }
}

void EffectPainter::End(Painter& painter) { ShowDue(painter, std::numeric_limits<int>::max()); }

}  // namespace engine
