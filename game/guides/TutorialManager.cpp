#include "game/guides/TutorialManager.h"

#include "game/data/PlayerPrefsData.h"
#include "game/guides/UITutorial.h"
#include "game/guides/UITutorialFragmentEnter.h"
#include "game/guides/UITutorialSuitcaseProgress.h"
#include "game/platform/SdkManager.h"
#include "game/ui/Dador.h"

namespace Taplo {

Task<> TutorialManager::ShowTutorial(Ref<engine::SceneObject> targetTrans, std::string tip, GuideLayer::CallBack callBack,
                                     bool showHand, bool showMask) {
    if (!_overlay || _overlay->IsLeaving()) _overlay = co_await Dador::OpenPage<UITutorial>(UITutorial::Path);
    if (!targetTrans || !targetTrans->IsActive()) co_return HideTutorial();  // it has gone meanwhile
    _overlay->Show(*targetTrans, tip, std::move(callBack), showHand, showMask);
}

void TutorialManager::HideTutorial(std::function<void()> callBack) {
    if (_overlay) _overlay->Leave();
    if (callBack) callBack();
}

template <class Guide>
static Task<> ShowOnce(Ref<engine::SceneObject> target, GuideLayer::CallBack callBack) {
    const auto guide = co_await Dador::OpenPage<Guide>(Guide::Path);
    target && target->IsActive() ? guide->Show(*target, std::move(callBack)) : guide->Close();
}

Task<> TutorialManager::ShowSuitcaseProgress(Ref<engine::SceneObject> targetTrans, std::function<void()> callBack) {
    return ShowOnce<UITutorialSuitcaseProgress>(targetTrans, [callBack = std::move(callBack)](bool goesOn) {
        if (goesOn && callBack) callBack();
    });
}

Task<> TutorialManager::ShowFragmentEnter(Ref<engine::SceneObject> targetTrans, GuideLayer::CallBack callBack) {
    return ShowOnce<UITutorialFragmentEnter>(targetTrans, std::move(callBack));
}

void TutorialManager::ReachGuideStep(int step) {
    if (PlayerPrefsData::GetGameGuideStep() >= step) return;
    PlayerPrefsData::SetGameGuideStep(step);
    SdkManager::TaEventLog(AnalyticsEvents::GameGuide,
                           {{"guide_step", step}, {"item_step", PlayerPrefsData::GetItemClickGuideStep()}});
}

}  // namespace Taplo
