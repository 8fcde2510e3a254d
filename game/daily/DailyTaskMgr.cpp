#include "game/daily/DailyTaskMgr.h"

#include "game/daily/DailyTaskView.h"
#include "game/framework/core/StartUp.h"
#include "game/rewards/RewardPage.h"
#include "game/ui/Dador.h"
#include "game/ui/page/GameEntry.h"

namespace Taplo {

static DailyTaskMgr& Tasks() { return DailyTaskMgr::GetInstance(); }

static const StartUp step(StartStep::DailyTasks, [] { Tasks().Init(); });
static const GameEntry entry("dailyTask_btn", {.fromLevel = 2,
                                               .isThere = [] { return Tasks().IsInit(); },
                                               .open = [] { Tasks().Open(); },
                                               .hasGift = [] { return Tasks().data->HasGift(); }});

DailyTaskMgr::DailyTaskMgr() {
    Dador::Subscribe(EventKeys::EventEliminateCorrespondingCount, Bind<&DailyTaskMgr::OnEliminateCount>(this));
    Dador::Subscribe(EventKeys::EventPassCorrespondingLevel, Bind<&DailyTaskMgr::OnPassLevel>(this));
    Dador::Subscribe(EventKeys::OnNewGame, Bind<&DailyTaskMgr::OnNewGame>(this));
}

void DailyTaskMgr::Init() {
    data = DailyTaskData::CreateInstance();
    const auto table = Dador::GetCfg<DailyTaskCfg>();
    if (!table) return;
    data->FollowTable(table);
    _isInit = true;
    CheckNewDay();
}

void DailyTaskMgr::CheckNewDay() {
    if (!data->Refresh()) return;
    if (auto* page = dynamic_cast<DailyTaskView*>(Dador::GetPage(DailyTaskView::Path))) page->InitView();
}

void DailyTaskMgr::OnNewGame() {
    if (_isInit && data->NoteDueReward()) RewardPage::Show(*data, "DailyTaskUI/UIKeptReward", "dailyTaskKept").Forget();
}

void DailyTaskMgr::Open() {
    if (!_isInit) return;
    CheckNewDay();
    Dador::OpenPageAndForget(DailyTaskView::Path);
}

}  // namespace Taplo
