// The page of the capsule machine: one turn of its handle, and what comes out of it.
#pragma once

#include <vector>

#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class PhysicsWorld;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class Button;
class NiuDanItem;
class NiuDanTrigger;
class PrizeRecord;
class StepBallCount;

class UINiuDan : public PageBase {
protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;
    void OnStart() override;
    void OnHide() override;
    void OnBackKey() override;
    void OnHurry() override;

private:
    void OnBtnFree();
    Task<> OnBtnAd();
    void OnBtnNoThanks();
    void LogClick(const char* button) const;

    void LayPile();
    void ShowPrize(const PrizeRecord& prize);
    Task<> StartRun();
    NiuDanItem& ChooseCapsule() const;
    Task<> FlyBall();
    Task<> GrantReward();

    Ref<engine::PhysicsWorld> _globe;
    Ref<engine::SkeletonView> _machineSpine, _capsuleSpine;
    Ref<engine::Image> _duskImg, _flyBallNode;
    Ref<NiuDanTrigger> _outlet;
    Ref<StepBallCount> _balls;
    Ref<Button> _freeBtn, _adBtn, _nothanksBtn;
    std::vector<NiuDanItem*> _items;
    bool _isOnItsWay = false;  // the capsule, out of the machine
};

}  // namespace Taplo
