// The layer above all pages on which rewards fly to where they are counted. Whoever counts says where that is:
//
//     UIParticleMove::Instance->AddFlyEndPos(ItemType::Diamond, _diamondImg->Object().WorldPosition());
//     UIParticleMove::Instance->FlySingleCoin(1, place, 1.2f, false, ItemType::Diamond, false, {});
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>

#include "engine/draw/Sprite.h"
#include "engine/loop/Task.h"
#include "engine/scene/SceneObject.h"
#include "game/data/ItemType.h"
#include "game/effects/FlyItem.h"

namespace engine {
struct EaseCurve;
}

namespace Taplo {

class UIParticleMove : public engine::Component {
public:
    static constexpr const char* Path = "Common/UIParticleMoveMain";
    static inline engine::Ref<UIParticleMove> Instance;
    static engine::Task<engine::Ref<UIParticleMove>> Create();  // the one there is, or a new one; all places are forgotten

    // --- Where the icons of each type land. What has no place of its own flies to the diamonds. ---
    void AddFlyEndPos(ItemType type, engine::Vec3 place);
    engine::Vec3 GetFlyEndPos(ItemType type) const;
    bool HasFlyEndPos() const { return !_flyEndPositions.empty(); }

    // All at once, straight and spinning. The action runs exactly once: when the last icon lands, or at once without icons.
    void FlySingleCoin(int count, engine::Vec3 startPos, float timeTotal, bool needSound, ItemType type, bool plyLight,
                       std::function<void()> action);

    void Created() override;
    void Started() override;

    // Given by the template.
    engine::Ref<FlyItem> _obj;  // every icon is a copy of it
    engine::SpritePtr spCoin, spDiamond, spGold, spPower, spWheel, spNiudan, spScCard;
    float CoinFlyInteral = 0.01f;  // by so much the durations differ
    std::shared_ptr<const engine::EaseCurve> FlyCur;
    int SegmentNum = 15;
    int InstansCount = 10;

private:
    void Init() { _flyEndPositions.clear(); }
    void CreateIcon();
    void Fly(engine::Ref<FlyItem> icon, const FlyPath& path, float seconds, ItemType type, std::function<void()> action);
    void Land(engine::Ref<FlyItem> icon, const std::function<void()>& action);
    engine::SpritePtr IconOf(ItemType type) const;

    std::deque<engine::Ref<FlyItem>> _iconPool;  // who is not flying
    std::map<ItemType, engine::Vec3> _flyEndPositions;
    engine::Vec3 _defaultEndPos;
};

}  // namespace Taplo
