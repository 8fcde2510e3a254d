#include "game/platform/shop/UIPurchaseSuc.h"

#include "engine/scene/ComponentType.h"
#include "engine/tween/Tween.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/platform/SdkManager.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<UIPurchaseSuc>("UIPurchaseSuc").Is<PageBase>().Page();

void UIPurchaseSuc::OnCreate() {
    static constexpr Elements kElements{
        Element<&UIPurchaseSuc::_thanks>("root_node/thanks_img"),
        Element<&UIPurchaseSuc::_confirmBtn, &UIPurchaseSuc::Leave>("root_node/confirm_btn"),
    };
    Bind(*this, kElements);
}

void UIPurchaseSuc::OnStart() {
    Appear();
    engine::Sequence swing;
    for (const float angle : {6, -12, 12, -6}) swing.Append(TweenRotateBy(*_thanks, {0, 0, angle}, 0.2f));
    SoundHelper::Instance.PlaySound(SoundHelper::BigReward);
    SdkManager::TaEventLog(AnalyticsEvents::OpenUi, {{"button_scene", "UIPurchaseSuc"}});
}

void UIPurchaseSuc::OnHide() { SdkManager::TaEventLog(AnalyticsEvents::CloseUi, {{"button_scene", "UIPurchaseSuc"}}); }

}  // namespace Taplo
