#include "game/tilematch/UIRestart.h"

#include <fmt/format.h>

#include "engine/scene/ComponentType.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/platform/SdkManager.h"
#include "game/tilematch/BoardManager.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/Button.h"

namespace Taplo {

static const auto type = engine::Describe<UIRestart>("UIRestart").Is<PageBase>().Page();

void UIRestart::OnCreate() {
    static constexpr Elements kElements{
        Element<&UIRestart::_clearedImg>("root_node/ring/fill_img"),
        Element<&UIRestart::_clearedTxt>("root_node/ring/label_txt"),
        Element<&UIRestart::_continueBtn, &UIRestart::Leave>("root_node/continue_btn"),
        Element<&UIRestart::_restartBtn, &UIRestart::OnBtnRestart>("root_node/restart_btn"),
    };
    Bind(*this, kElements);
}

void UIRestart::OnStart() {
    const TileBoard* board = The<BoardManager>().Rules();
    const float cleared = board ? float(board->TilesGone()) / float(board->TileCount()) : 0;
    _clearedImg->fillAmount = cleared;
    _clearedTxt->SetText(fmt::format("{:.0f}%", 100 * cleared));
    Appear();
    SdkManager::TaEventLog(AnalyticsEvents::OpenUi, {{"button_scene", "UIRestart"}});
}

void UIRestart::OnHide() { SdkManager::TaEventLog(AnalyticsEvents::CloseUi, {{"button_scene", "UIRestart"}}); }

void UIRestart::StartAgain(PageBase& page) {
    The<BoardManager>().SetMask(true);  // or the old one could still be won
    page.LeaveAnd([] { The<BoardManager>().StartNewGame(); });
}

}  // namespace Taplo
