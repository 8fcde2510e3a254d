// The player's wallet, and the small values that outlive the game. The preference store keeps each under a key of its own.
#pragma once

#include <limits>

#include "game/config/RewardType.h"
#include "game/framework/util/PrefsUtil.h"

namespace Taplo {

class PlayerPrefsData {
public:
    static constexpr std::int32_t kMostCoins = 2'000'000'000;

    // --- Balances. A reward is added at once and whole. Its icons may still be flying: "EventDiamondUpdate" then follows after
    // the delay, and until then it is missing in what the currency bar shows. Without notify there is nothing to wait for. ---
    static std::int32_t GetCoins() { return PrefsUtil::GetInt("Coins", 0); }
    static void SetCoins(std::int32_t value) { PrefsUtil::SetInt("Coins", std::min(value, kMostCoins)); }
    static void AddCoin(std::int64_t amount, bool notify = true, float delay = 0);

    static std::int32_t GetDiamond() { return PrefsUtil::GetInt("Diamond", 0); }
    static void SetDiamond(std::int32_t value);
    static inline void (*onDiamonds)(std::int32_t balance) = nullptr;  // hears of each; set by whoever reports them
    static void AddDiamond(std::int64_t amount, bool notify = true, float delay = 0);
    static std::int32_t GetTotalGetDiamond() { return PrefsUtil::GetInt("TotalGetDiamond", 0); }  // all that were ever earned
    static void SetTotalGetDiamond(std::int32_t value) { PrefsUtil::SetInt("TotalGetDiamond", value); }

    static std::int32_t GetGold() { return PrefsUtil::GetInt("Gold", 0); }
    static void SetGold(std::int32_t value) { PrefsUtil::SetInt("Gold", value); }
    static void AddGold(std::int64_t amount, float delay = 0);

    // --- Rewards as tables name them: the currencies, the boosters and fragments. What a suitcase holds goes to its currency.
    // False, and nothing changes, for what has no place to go: no price is taken for it then. ---
    static bool Add(RewardType type, std::int64_t amount, float delay = 0);
    // What the player has not seen arrive yet: it is added with this delay, and shows once somebody lets it land.
    static constexpr float kUntilItLands = std::numeric_limits<float>::infinity();
    static void Land(RewardType currency, std::int32_t amount, float delay = 0);
    // The balance can take all of it. What is won beyond is lost; what is paid for must not be.
    static bool HasRoom(RewardType currency, std::int32_t amount);

    // --- Paying, with coins, diamonds or gold. False, and nothing changes, when there is not enough. ---
    static std::int32_t GetBalance(RewardType currency);
    static std::int32_t GetShownBalance(RewardType currency);  // without what still flies
    static bool Spend(RewardType currency, std::int32_t price);

    // --- Tutorials and guides ---
    static bool GetTutorial() { return PrefsUtil::GetBool("Tutorial", true); }  // the first one is still to come
    static void SetTutorial(bool value) { PrefsUtil::SetBool("Tutorial", value); }
    static std::int32_t GetTutorialStep() { return PrefsUtil::GetInt("TutorialStep", 0); }
    static std::int32_t GetGameGuideStep() { return PrefsUtil::GetInt("GameGuideStep", 0); }
    static void SetGameGuideStep(std::int32_t value) { PrefsUtil::SetInt("GameGuideStep", value); }
    static std::int32_t GetFragGuideStep() { return PrefsUtil::GetInt("FragGuideStep", 0); }
    static void SetFragGuideStep(std::int32_t value) { PrefsUtil::SetInt("FragGuideStep", value); }
    static std::int32_t GetItemClickGuideStep() { return PrefsUtil::GetInt("ItemClickGuideStep", 0); }
    static bool GetBonusStatus() { return PrefsUtil::GetBool("BonusStatus", false); }  // bonus time was explained
    static void SetBonusStatus(bool value) { PrefsUtil::SetBool("BonusStatus", value); }
    static bool GetHasGetFirstAward() { return PrefsUtil::GetBool("HasGetFirstAward", false); }  // the welcome gift
    static void SetHasGetFirstAward(bool value) { PrefsUtil::SetBool("HasGetFirstAward", value); }

    // --- Counters ---
    static std::int32_t GetTotalPassLevel() { return PrefsUtil::GetInt("TotalPassLevel", 0); }  // boards won
    static void SetTotalPassLevel(std::int32_t value) { PrefsUtil::SetInt("TotalPassLevel", value); }
    static void AddTotalPassLevel(std::int32_t count);  // a negative count changes nothing
    static std::int32_t GetDailyActivityBoxCount() { return PrefsUtil::GetInt("DailyActivityBoxCount", 10); }  // suitcases left
    static void SetDailyActivityBoxCount(std::int32_t value) { PrefsUtil::SetInt("DailyActivityBoxCount", value); }
    static std::int32_t GetAdCount() { return PrefsUtil::GetInt("ads_amout", 0); }
    static void SetAdCount(std::int32_t value) { PrefsUtil::SetInt("ads_amout", value); }
    static std::int32_t GetRewardVideoCount() { return PrefsUtil::GetInt("rewardvideo_amout", 0); }
    static void SetRewardVideoCount(std::int32_t value) { PrefsUtil::SetInt("rewardvideo_amout", value); }
    static std::int32_t GetInterstitialCount() { return PrefsUtil::GetInt("interstitial_amout", 0); }
    static void SetInterstitialCount(std::int32_t value) { PrefsUtil::SetInt("interstitial_amout", value); }

    // --- Start-up and debugging ---
    static bool GetIsAttOpened() { return PrefsUtil::GetBool("IsAttOpened", false); }  // the player was asked about tracking
    static void SetIsAttOpened(bool value) { PrefsUtil::SetBool("IsAttOpened", value); }
    static bool GetIsAttAllowed() { return PrefsUtil::GetBool("IsAttAllowed", false); }  // and said yes
    static void SetIsAttAllowed(bool value) { PrefsUtil::SetBool("IsAttAllowed", value); }
    static bool GetSkipAds() { return PrefsUtil::GetBool("taplo_isskipads", false); }
    static void SetSkipAds(bool value) { PrefsUtil::SetBool("taplo_isskipads", value); }
};

}  // namespace Taplo
