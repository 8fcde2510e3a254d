#include "game/daily/UICheckIn.h"

#include "engine/scene/ComponentType.h"
#include "game/daily/CheckInCell.h"
#include "game/platform/SdkManager.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<UICheckIn>("UICheckIn").Is<PageBase>().Page();

void UICheckIn::OnCreate() {
    static constexpr Elements kElements{
        Element<&UICheckIn::_cells>("root_node/day{1}_tr"),
        Element<&UICheckIn::_closeBtn, &UICheckIn::Leave>("root_node/close_btn"),
    };
    Bind(*this, kElements);
    for (std::size_t day = 0; day < _cells.size(); ++day) _cells[day]->InitData(int(day));
}

void UICheckIn::OnStart() {
    Appear();
    RefreshCells();
    SdkManager::TaEventLog(AnalyticsEvents::OpenUi, {{"button_scene", "UICheckIn"}});
}

void UICheckIn::OnHide() { SdkManager::TaEventLog(AnalyticsEvents::CloseUi, {{"button_scene", "UICheckIn"}}); }

void UICheckIn::RefreshCells() {
    for (auto& cell : _cells) cell->OnUpdateData();
}

}  // namespace Taplo
