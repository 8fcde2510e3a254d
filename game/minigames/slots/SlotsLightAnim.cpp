#include "game/minigames/slots/SlotsLightAnim.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Image.h"

namespace Taplo {

static const auto type = engine::Describe<SlotsLightAnim>("SlotsLightAnim");

void SlotsLightAnim::Created() {
    for (engine::SceneObject* lamp : Object().Children()) {
        _lamps.push_back(lamp->Get<engine::Image>());
        _pattern.push_back(_lamps.back()->sprite);
    }
}

void SlotsLightAnim::Run(float stepSeconds) {
    _running.Kill();
    _running = engine::Sequence();
    _running.AppendInterval(stepSeconds).AppendCall([this] { Switch(); });
    _running.SetLoops(-1).SetTarget(this);
}

void SlotsLightAnim::Switch() {
    ++_step;
    for (std::size_t i = 0; i < _lamps.size(); ++i) _lamps[i]->SetSprite(_pattern[(i + std::size_t(_step)) % _pattern.size()]);
}

}  // namespace Taplo
