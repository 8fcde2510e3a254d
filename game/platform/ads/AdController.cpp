#include "game/platform/ads/AdController.h"

#include "engine/loop/Clock.h"

namespace Taplo {

using engine::Task;
using engine::The;

void AdController::Created() {
    if (auto* service = AdMediation::Instance()) service->onEvent.Add(engine::Bind<&AdController::OnEvent>(this));
}

Task<bool> AdController::ShowRewardVideoAd(std::string fromType, AdPrize prize) {
    co_return co_await WatchRewardVideoAd(std::move(fromType), prize) == AdResult::Sucess;
}

Task<AdResult> AdController::WatchRewardVideoAd(std::string fromType, AdPrize prize) {
    auto* service = AdMediation::Instance();
    // The one that waits already has its own outcome to come.
    if (!service || !service->IsReady(AdFormat::Rewarded) || _adRewardResult == AdResult::Waiting) co_return AdResult::Failed;
    try {
        _adRewardResult = AdResult::Waiting;
        service->Show(AdFormat::Rewarded, {++_request, "rv_" + fromType, prize});
        for (float waited = 0; _adRewardResult == AdResult::Waiting && waited < kPatience;) {
            co_await engine::NextFrame();
            waited = service->IsCovering() ? 0 : waited + The<engine::Clock>().UnscaledDelta();
        }
        if (_adRewardResult != AdResult::Waiting) co_return _adRewardResult;
        service->Hide(AdFormat::Rewarded);  // it must not come when nobody expects it any more
    } catch (const std::exception& error) {
        engine::LogError("an advert broke off: {}", error.what());
    }
    co_return _adRewardResult = AdResult::Failed;
}

void AdController::OnEvent(const AdEvent& event) {
    if (event.request != _request || _adRewardResult == AdResult::Sucess) return;
    if (event.step == AdEvent::Step::Rewarded) _adRewardResult = AdResult::Sucess;
    if (event.step == AdEvent::Step::DisplayFailed) _adRewardResult = AdResult::Failed;
    if (event.step == AdEvent::Step::Hidden) _adRewardResult = AdResult::Closed;
}

}  // namespace Taplo
