#include "game/app/UILoading.h"

#include "engine/loop/Clock.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/app/GameLaunch.h"
#include "game/app/StartUp.h"
#include "game/framework/core/Dador.h"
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
    _waitingForGame = true;
    _progressDone = false;
    StartProgress();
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

void UILoading::OnProgressEnd() { _progressDone = true; }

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
    }
}

void UILoading::OnRetryBtn() {
    GameLaunch::Instance().TryAgain();
    StartProgress();
}

}  // namespace Taplo
