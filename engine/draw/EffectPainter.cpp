#include "engine/draw/EffectPainter.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"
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
    MakeSheets(painter.TargetSize());
    if (_effects.empty()) return;
    OpenSheet(painter);
    painter.Cover(nullptr, camera.background, Blend::None);
}

// Where there is no room for them the game shows as it is.
void EffectPainter::MakeSheets(Vec2 size) {
    try {
        for (std::size_t i = 0; i < _sheets.size(); ++i)
            if (i < _effects.size())
                GiveSize(_sheets[i], int(size.x), int(size.y));
            else
                _sheets[i] = nullptr;
    } catch (const std::exception& failure) {
        if (!std::exchange(_hasFailed, true)) LogError("the camera's picture cannot be changed: {}", failure.what());
        _effects.clear();
    }
}

void EffectPainter::OpenSheet(Painter& painter) { painter.BeginTarget(*_sheets[_next % 2], painter.View(), false); }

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
