#include "game/tilematch/UILose.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/data/LocalizationText.h"
#include "game/tilematch/BoardManager.h"
#include "game/tilematch/TileMatchGameModel.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/Button.h"

namespace Taplo {

static const auto type = engine::Describe<UILose>("UILose").Is<PageBase>().Page();

void UILose::OnCreate() {
    static constexpr Elements kElements{
        Element<&UILose::_lvTxt>("root_node/lv_txt"),
        Element<&UILose::_reviveBtn, &UILose::OnBtnRevive>("root_node/revive_btn"),
        Element<&UILose::_restartBtn, &UILose::OnBtnRestart>("root_node/restart_btn"),
        Element<&UILose::_closeBtn, &UILose::OnBtnRestart>("root_node/close_btn"),
    };
    Bind(*this, kElements);
}

void UILose::OnStart() {
    LocalizationText::Show(*_lvTxt, "Level {0}", TileMatchGameModel::GetInstance().data->CurLv);
    AppearInParts();
}

void UILose::OnBtnRevive() {
    LeaveAnd([] { BoardManager::instance->RewindLost(); });
}

void UILose::OnBtnRestart() {
    LeaveAnd([] { BoardManager::instance->StartNewGame(); });
}

}  // namespace Taplo
