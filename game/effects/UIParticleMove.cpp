#include "game/effects/UIParticleMove.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/core/Random.h"
#include "engine/scene/ComponentType.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/effects/CatmullRomUtil.h"
#include "game/framework/core/Dador.h"
#include "game/framework/core/StartUp.h"

namespace Taplo {

using engine::Vec3;

static const auto type = engine::Describe<UIParticleMove>("UIParticleMove")
                             .Field("_obj", &UIParticleMove::_obj)
                             .Field("spCoin", &UIParticleMove::spCoin)
                             .Field("spDiamond", &UIParticleMove::spDiamond)
                             .Field("spGold", &UIParticleMove::spGold)
                             .Field("spPower", &UIParticleMove::spPower)
                             .Field("spWheel", &UIParticleMove::spWheel)
                             .Field("spNiudan", &UIParticleMove::spNiudan)
                             .Field("spScCard", &UIParticleMove::spScCard)
                             .Field("CoinFlyInteral", &UIParticleMove::CoinFlyInteral)
                             .Field("FlyCur", &UIParticleMove::FlyCur)
                             .Field("SegmentNum", &UIParticleMove::SegmentNum)
                             .Field("InstansCount", &UIParticleMove::InstansCount);

static const StartUp step(StartStep::FlyingLayer, &UIParticleMove::Create);

Task<Ref<UIParticleMove>> UIParticleMove::Create() {
    if (!Instance) {
        const auto layer = co_await Dador::LoadAssetAsync<engine::Template>(Path);
        if (!layer) throw std::runtime_error("the layer of the flying rewards is missing");
        Instance = layer->Build(The<PageManager>().PageRoot()).Get<UIParticleMove>();
    }
    Instance->Init();
    co_return Instance;
}

void UIParticleMove::Created() {
    Instance = this;
    Get<engine::Canvas>()->order += DrawOrder::kPages;
}

void UIParticleMove::Started() {
    for (int i = 0; i < InstansCount; ++i) CreateIcon();
}

void UIParticleMove::CreateIcon() { _iconPool.push_back(_obj->Object().Copy().Get<FlyItem>()); }

void UIParticleMove::AddFlyEndPos(ItemType type, Vec3 place) {
    _flyEndPositions[type] = place;
    if (type == ItemType::Diamond) _defaultEndPos = place;
}

Vec3 UIParticleMove::GetFlyEndPos(ItemType type) const {
    const auto found = _flyEndPositions.find(type);
    return found == _flyEndPositions.end() ? _defaultEndPos : found->second;
}

engine::SpritePtr UIParticleMove::IconOf(ItemType type) const {
    switch (type) {
        case ItemType::Coin:
            return spCoin;
        case ItemType::Diamond:
            return spDiamond;
        case ItemType::Gold:
            return spGold;
        case ItemType::Power:
            return spPower;
        case ItemType::Wheel:
            return spWheel;
        case ItemType::NiuDan:
            return spNiudan;
        case ItemType::ScCard:
            return spScCard;
        default:
            return nullptr;
    }
}

void UIParticleMove::FlySingleCoin(int count, Vec3 startPos, float timeTotal, bool, ItemType type, bool,
                                   std::function<void()> action) {
    const FlyPath path{.startPos = startPos, .endPos = GetFlyEndPos(type), .midPos = {}};
    while (int(_iconPool.size()) < count) CreateIcon();
    for (int left = count; left > 0; --left) {
        const Ref<FlyItem> icon = _iconPool.front();
        _iconPool.pop_front();
        Fly(icon, path, timeTotal, type, left == 1 ? std::exchange(action, nullptr) : nullptr);
    }
    if (action) action();
}

void UIParticleMove::Fly(Ref<FlyItem> icon, const FlyPath& path, float seconds, ItemType type, std::function<void()> action) {
    constexpr float kShortest = 0.5f, kScale = 1.1f;
    auto& random = The<engine::Random>();
    engine::SceneObject& object = icon->Object();
    object.SetActive(true);
    object.SetWorldPosition(path.startPos);
    object.SetLocalEuler({});
    object.SetLocalScale(kScale);
    icon->HideCoinAnim();
    icon->SetIcon(IconOf(type));

    TweenWorldRotation(object, {0, 0, float(random.Whole(-180, 179))}, seconds).SetEase(engine::Ease::Linear);
    const std::array ends{path.startPos, path.endPos};
    TweenPath(object, CatmullRomUtil::SamplePath(ends, SegmentNum),
              std::max(seconds + random.Between(-CoinFlyInteral, CoinFlyInteral), kShortest), false)
        .SetEase(FlyCur)
        .OnComplete([this, icon, action = std::move(action)] { Land(icon, action); });
}

void UIParticleMove::Land(Ref<FlyItem> icon, const std::function<void()>& action) {
    icon->Object().SetActive(false);
    _iconPool.push_back(icon);
    if (action) action();
}

}  // namespace Taplo
