#include "game/minigames/slots/SlotsItem.h"

#include <cmath>

#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/framework/util/MathUtil.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<SlotsItem>("SlotsItem")
                             .Field("symbols", &SlotsItem::symbols)
                             .Field("after", &SlotsItem::after)
                             .Field("lasts", &SlotsItem::lasts)
                             .Field("run", &SlotsItem::run);

static int Remainder(int number, int of) { return (number % of + of) % of; }

void SlotsItem::Created() {
    static constexpr Elements kElements{
        Element<&SlotsItem::_cells>("cell_{0}"),
    };
    Bind(*this, kElements);
}

void SlotsItem::Load(std::vector<engine::SpritePtr> band, int stop) {
    _band = std::move(band);
    _first = stop - symbols;
    _before = MathUtil::Random(0, int(_band.size()) - 1);
    _hit = _cells[std::size_t(symbols % kCells)];
    _hitAmount = _hit->Object().Find("amount_txt")->Get<engine::Label>();
    Turn(0);
}

void SlotsItem::Turn(double way) {
    constexpr double kApart = 300;
    for (int i = 0; i < kCells; ++i) {
        engine::Image& cell = *_cells[std::size_t(i)];
        const int symbol = i + kCells * int(std::lround((way - i) / kCells));  // the one that is nearest to the line
        cell.Rect()->SetAnchoredPosition({0, float((symbol - way) * kApart)});
        const int begin = symbol <= 1 ? _before : _first;
        cell.SetSprite(_band[std::size_t(Remainder(begin + symbol, int(_band.size())))]);
        cell.SetEnabled(cell.sprite != nullptr);
    }
}

engine::Task<> SlotsItem::Spin(int reward) {
    _hitAmount->SetNumber(reward);
    const auto turn = [this, hasReward = reward > 0](double way) {
        Turn(way);
        if (way < symbols || !_landing.IsPending()) return;
        _hitAmount->Object().SetActive(hasReward);
        _landing.Set();
    };
    engine::TweenNumber(0, symbols, lasts, turn).SetEase(run).SetDelay(after).SetTarget(this);
    return _landing.GetTask();
}

void SlotsItem::Pulse() {
    constexpr float kLarge = 1.15f, kSeconds = 0.3f;
    TweenScale(_hit->Object(), {kLarge, kLarge, 1}, kSeconds).SetLoops(2, engine::LoopType::Yoyo);
}

}  // namespace Taplo
