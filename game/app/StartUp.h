// What the launcher brings up, in which order. Each part of the game enters its own step beside its code:
//
//     static const StartUp step(StartStep::Region, [] { return RegionLocaleMgr::Instance().DetectCountryAsync(); });
//     static const StartUp step(StartStep::Slots, [] { SlotsManager::GetInstance().Init(); });
#pragma once

#include <concepts>
#include <functional>

#include "engine/loop/Task.h"

namespace Taplo {

enum class StartStep {
    AccountClient,
    PayOrders,
    UserVersion,
    SharedPictures,
    AbUser,
    Region,
    LoadingPage,  // from here on the player sees the bar fill
    RewardIcons,
    CurrencyBar,
    FlyingLayer,
    InterstitialPacer,
    FlyGift,
    Turnplate,
    CapsuleGacha,
    ScratchCard,
    BoxAward,
    Slots,
    Fragments,
    CheckIn,
    Shop,
    DailyTasks,
    TileModel,
    Board,
    Effects,
    Count
};

class StartUp {
public:
    // The launcher waits for a step that returns a task, and goes on at once after any other.
    template <std::invocable Run>
    StartUp(StartStep step, Run run) {
        Enter(step, [run]() -> engine::Task<> {
            if constexpr (std::is_void_v<std::invoke_result_t<Run>>)
                run();
            else
                co_await run();
            co_return;
        });
    }

    static engine::Task<> RunAll(StartStep step);

private:
    static void Enter(StartStep step, std::function<engine::Task<>()> run);
};

}  // namespace Taplo
