#include "game/settings/UIPrivacy.h"

#include "engine/scene/ComponentType.h"
#include "game/platform/SdkManager.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<UIPrivacy>("UIPrivacy").Is<PageBase>().Page();

void UIPrivacy::OnCreate() {
    static constexpr Elements kElements{Element<&UIPrivacy::_closeBtn, &UIPrivacy::Leave>("root_node/close_btn")};
    Bind(*this, kElements);
}

void UIPrivacy::OnStart() {
    Appear({.from = {-400, 0}, .to = {-200, 0}});
    SdkManager::TaEventLog(AnalyticsEvents::OpenUi, {{"button_scene", "UIPrivacy"}});
}

void UIPrivacy::OnHide() { SdkManager::TaEventLog(AnalyticsEvents::CloseUi, {{"button_scene", "UIPrivacy"}}); }

}  // namespace Taplo
