#include "game/app/UILoading.h"

#include "engine/loop/Clock.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/app/GameLaunch.h"
#include "game/app/StartUp.h"
#include "game/framework/core/Dador.h"
#include "game/platform/SdkManager.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/Button.h"

namespace Taplo {

static const auto type = engine::Describe<UILoading>("UILoading").Is<PageBase>().Page();
static const StartUp step(StartStep::LoadingPage, [] { return Dador::OpenPage<UILoading>(UILoading::Path); });

void UILoading::OnCreate() {
    PageBase::OnCreate();
    BindCom();
}

void UILoading::BindCom() {
    static constexpr Elements kElements{
        Element<&UILoading::_logoNode>("root/logo_node"),
        Element<&UILoading::_progressNode>("root/progressBg/progress_node"),
        Element<&UILoading::_loadingText>("root/loading_txt"),
        Element<&UILoading::_failedNode>("root/failed_node"),
        Element<&UILoading::_retryBtn, &UILoading::OnRetryBtn>("root/failed_node/retry_btn"),
    };
    Bind(*this, kElements);
}

void UILoading::OnStart() {
    PageBase::OnStart();
    SdkManager::TaEventLog(AnalyticsEvents::LoadingStart);
    _waitingForGame = true;
    _progressDone = false;
    StartProgress();
    SdkManager::TaEventLog(AnalyticsEvents::OpenUi, {{"button_scene", "UILoading"}});
}

void UILoading::StartProgress() {
    _waited = 0;
    _failedNode->SetActive(false);
    _progressNode->Create();
    _progressNode->StopTweens(false);
    _progressNode->SetFill(0);
    _progressNode->FillTo(4, 1).SetEase(engine::Ease::InSine);
    _progressNode->CallFunc([this] { OnProgressEnd(); });
    _progressNode->Sequence();
}

void UILoading::OnProgressEnd() {
    SdkManager::TaEventLog(AnalyticsEvents::LoadingEnd);
    _progressDone = true;
}

void UILoading::Update() {
    GameLaunch& launch = GameLaunch::Instance();
    if (_waitingForGame) {
        _waited += The<engine::Clock>().Delta();
        if (!launch.HasInitGame()) {
            bool isStuck = _progressDone && (!launch.Failure().empty() || _waited > kPatience);
            if (isStuck && !_failedNode->IsActiveSelf()) _failedNode->SetActive(true);
            return;
        }
        _waitingForGame = false;
    }
    if (_progressDone) {
        _progressDone = false;
        Close();
        launch.OnLoadingEnd();
        SdkManager::TaEventLog(AnalyticsEvents::CloseUi, {{"button_scene", "UILoading"}});
    }
}

void UILoading::OnRetryBtn() {
    GameLaunch::Instance().TryAgain();
    StartProgress();
}

}  // namespace Taplo
