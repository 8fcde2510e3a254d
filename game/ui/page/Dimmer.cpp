#include "game/ui/page/Dimmer.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Canvas.h"
#include "game/ui/page/PageManager.h"

namespace Taplo {

static const auto type = engine::Describe<Dimmer>("Dimmer");

void Dimmer::Update() {
    const bool isDark = engine::The<PageManager>().IsPopupShown();
    if (isDark == _isDark) return;
    _isDark = isDark;
    _fade.Kill();
    _fade = TweenAlpha(*Get<engine::CanvasGroup>(), isDark ? 1 : 0, 0.25f).SetEase(engine::Ease::OutSine);
}

}  // namespace Taplo
