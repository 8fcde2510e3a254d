#include "game/guides/UITutorialFragmentEnter.h"

#include "engine/scene/ComponentType.h"
#include "game/platform/SdkManager.h"

namespace Taplo {

static const auto type = engine::Describe<UITutorialFragmentEnter>("UITutorialFragmentEnter").Is<GuideLayer>().Page();

static void LogClick(const char* button) {
    SdkManager::TaEventLog(AnalyticsEvents::ButtonClick, {{"button_scene", "FragmentGuide"}, {"button_id", button}});
}

void UITutorialFragmentEnter::OnBtnNext() {
    LogClick("guideOpenFragmentBtn");
    GuideLayer::OnBtnNext();
}

void UITutorialFragmentEnter::OnBtnClose() {
    LogClick("guideCancelFragmentBtn");
    GuideLayer::OnBtnClose();
}

}  // namespace Taplo
