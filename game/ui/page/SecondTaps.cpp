#include "game/ui/page/SecondTaps.h"

#include <utility>

#include "engine/scene/ComponentType.h"
#include "game/ui/page/PageManager.h"
#include "game/ui/widgets/Button.h"

namespace Taplo {

static const auto type = engine::Describe<Costs>("Costs");

void SecondTaps::Follow() {
    constexpr float kTwice = 0.9f;  // two taps that are further apart are meant as two
    const engine::Ref<PageBase> top = The<PageManager>().TopPage();
    if (std::exchange(_top, top) != top) LetRest(kTwice, top.Get());
}

void SecondTaps::LetRest(float seconds, const PageBase* since) {
    if (_rest.Duration() - _rest.Elapsed() > seconds) return;
    _rest.Kill();
    _rest = engine::TweenNumber(0, 1, seconds, [](double) {}).SetUnscaled();  // the game stands still behind an advert
    if (since) _rest.SetTarget(since);                                        // it waits for its pictures
}

bool SecondTaps::IsMeant(const engine::SceneObject& touched) const {
    if (!_rest) return true;
    const auto* button = touched.GetInParents<Button>();
    return !button || button->Object().GetAllBelow<Costs>().empty();
}

}  // namespace Taplo
