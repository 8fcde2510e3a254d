#include "game/data/DailyTaskData.h"

#include <algorithm>
#include <utility>

#include "game/data/Counter.h"

namespace Taplo {

void DailyTaskData::OnLoaded() {
    PrizeRecord::OnLoaded();
    isGetGift.resize(kChestPoints.size());
}

void DailyTaskData::OnNewDay() {
    KeepFinished();
    isSignIn = false;
    curActive = 0;
    isGetGift.assign(kChestPoints.size(), false);
    for (DailyTaskCfgEntryActive& task : dailyActiveTasks) task = {.ID = task.ID};
}

// Nothing is lost by staying away: who has finished a task is owed its reward, and that of the chests it opens.
void DailyTaskData::KeepFinished() {
    for (const DailyTaskCfgEntryActive& task : dailyActiveTasks) {
        if (!CanClaim(task)) continue;
        Counter::Add(curActive, GetTaskCfg(task.ID).active);
        Counter::Add(DueDiamonds, FixedPrizes::kDailyTask.Draw());
    }
    for (int chest = 0; chest < int(kChestPoints.size()); ++chest)
        if (CanOpen(chest)) Counter::Add(DueDiamonds, FixedPrizes::kDailyChest.Draw());
}

void DailyTaskData::FollowTable(std::shared_ptr<const DailyTaskCfg> table) {
    std::vector<DailyTaskCfgEntryActive> tasks;
    for (const DailyTaskCfgEntry& row : table->EntryList()) {
        const auto known = std::ranges::find(dailyActiveTasks, row.ID, &DailyTaskCfgEntryActive::ID);
        tasks.push_back(known == dailyActiveTasks.end() ? DailyTaskCfgEntryActive{.ID = row.ID} : *known);
        tasks.back().curValue = std::min(tasks.back().curValue, row.value);
    }
    dailyActiveTasks = std::move(tasks);
    _table = std::move(table);
}

const DailyTaskCfgEntry& DailyTaskData::GetTaskCfg(std::string_view id) const {
    return *std::ranges::find(_table->EntryList(), id, &DailyTaskCfgEntry::ID);
}

void DailyTaskData::Count(std::string_view kind) {
    for (DailyTaskCfgEntryActive& task : dailyActiveTasks) {
        const DailyTaskCfgEntry& row = GetTaskCfg(task.ID);
        if (row.des == kind && task.curValue < row.value) ++task.curValue;
    }
    Save();
}

bool DailyTaskData::CanClaim(const DailyTaskCfgEntryActive& task) const {
    return !task.isGetReward && task.curValue >= GetTaskCfg(task.ID).value;
}

bool DailyTaskData::HasGift() const {
    for (int chest = 0; chest < int(kChestPoints.size()); ++chest)
        if (CanOpen(chest)) return true;
    return !isSignIn || std::ranges::any_of(dailyActiveTasks, [this](auto& task) { return CanClaim(task); });
}

bool DailyTaskData::ClaimTask(std::string_view id) {
    const auto task = std::ranges::find(dailyActiveTasks, id, &DailyTaskCfgEntryActive::ID);
    if (task == dailyActiveTasks.end() || !CanClaim(*task)) return false;
    task->isGetReward = true;
    Counter::Add(curActive, GetTaskCfg(id).active);
    return Collect(FixedPrizes::kDailyTask);
}

bool DailyTaskData::OpenChest(int chest) {
    if (!CanOpen(chest)) return false;
    isGetGift[chest] = true;
    return Collect(FixedPrizes::kDailyChest);
}

bool DailyTaskData::SignIn() { return !std::exchange(isSignIn, true) && Collect(FixedPrizes::kSignIn); }

bool DailyTaskData::NoteDueReward() {
    if (DueDiamonds <= 0) return false;
    NotePrize(RewardType::Diamond, std::exchange(DueDiamonds, 0));
    return true;
}

bool DailyTaskData::Collect(const FixedPrize& prize) {
    NotePrize(RewardType::Diamond, prize.Draw());
    return true;
}

void DailyTaskData::GameFields(SavedFields& fields) {
    fields("_version", _version)("_nextDayTime", NextDayTime)("dailyActiveTasks", dailyActiveTasks);
    fields("isSignIn", isSignIn)("curActive", curActive)("isGetGift", isGetGift)("_dueDiamonds", DueDiamonds);
}

}  // namespace Taplo
