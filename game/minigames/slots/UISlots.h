// A toadstool house with three reels in its window. It opens for one spin, which begins by itself, and shows what was drawn
// before.
#pragma once

#include <array>

#include "engine/draw/Sprite.h"
#include "game/minigames/slots/SlotsManager.h"
#include "game/ui/page/PageBase.h"

namespace Taplo {

class SlotsItem;
class SlotsLightAnim;

class UISlots : public PageBase {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;
    void OnBackKey() override {}  // it goes by itself

private:
    void LoadReels();
    void ShowBestPrizes();
    void ReportGuide() const;

    Task<> Play();
    Task<> Spin();
    void PlayWinEffect();
    void Thud(float strength);

    SlotsManager& _manager = SlotsManager::GetInstance();
    engine::AssetPtr<engine::SpriteAtlas> _atlas;
    Ref<engine::SceneObject> _machineTr, _keyImg, _lightSpine, _confettiPs, _hitAnimTr;
    Ref<engine::SceneObject> _descLNode, _descRNode;  // the two largest prizes
    Ref<SlotsLightAnim> _lights;
    std::array<Ref<SlotsItem>, 3> _slotsItems;
};

}  // namespace Taplo
