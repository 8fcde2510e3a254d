#include "game/platform/shop/UIPurchaseReward.h"

#include "engine/scene/ComponentType.h"
#include "engine/tween/Tween.h"
#include "game/platform/SdkManager.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<UIPurchaseReward>("UIPurchaseReward").Is<PageBase>().Page();

void UIPurchaseReward::OnCreate() {
    static constexpr Elements kElements{
        Element<&UIPurchaseReward::_hourglass>("root_node/parcel_img/hourglass_img"),
        Element<&UIPurchaseReward::_closeBtn, &UIPurchaseReward::OnBtnClose>("root_node/close_btn"),
        Element<&UIPurchaseReward::_getBtn, &UIPurchaseReward::OnBtnCollect>("root_node/get_btn"),
    };
    Bind(*this, kElements);
    engine::Sequence turn;
    turn.AppendInterval(2.5f).Append(TweenRotateBy(*_hourglass, {0, 0, 180}, 0.5f).SetEase(engine::Ease::InOutSine));
    turn.SetLoops(-1, engine::LoopType::Incremental);
}

void UIPurchaseReward::OnStart() {
    Appear({.from = {300, 0}, .to = {-200, 0}});
    SdkManager::TaEventLog(AnalyticsEvents::OpenUi, {{"button_scene", "UIPurchaseReward"}});
}

void UIPurchaseReward::OnHide() { SdkManager::TaEventLog(AnalyticsEvents::CloseUi, {{"button_scene", "UIPurchaseReward"}}); }

void UIPurchaseReward::Go(const char* button) {
    SdkManager::TaEventLog(AnalyticsEvents::ButtonClick, {{"button_scene", "UIPurchaseReward"}, {"button_id", button}});
    Leave();
}

}  // namespace Taplo
