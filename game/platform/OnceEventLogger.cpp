#include "game/platform/OnceEventLogger.h"

#include <algorithm>
#include <limits>
#include <span>

#include "game/framework/util/PrefsUtil.h"
#include "game/platform/EventReport.h"

namespace Taplo {

namespace {

struct Tier {
    std::int32_t last;      // the highest value that lies in it
    std::string_view key;   // holds 1 once the tier was reported
    std::string_view name;  // none: it is noted, but nobody wants to hear of it
};

constexpr std::int32_t kNoEnd = std::numeric_limits<std::int32_t>::max();

constexpr Tier kDiamondTiers[] = {
    {19'999, "taploFixLogDiamondTier_6", ""},
    {49'999, "taploFixLogDiamondTier_0", AnalyticsEvents::Diamond1},
    {99'999, "taploFixLogDiamondTier_1", AnalyticsEvents::Diamond2},
    {199'999, "taploFixLogDiamondTier_2", AnalyticsEvents::Diamond3},
    {299'999, "taploFixLogDiamondTier_3", AnalyticsEvents::Diamond4},
    {499'999, "taploFixLogDiamondTier_4", AnalyticsEvents::Diamond5},
    {kNoEnd, "taploFixLogDiamondTier_5", AnalyticsEvents::Diamond6},
};
constexpr Tier kGuardTiers[] = {
    {9, "taploFixLogGuardTier_0", AnalyticsEvents::GuardTool1To9},
    {19, "taploFixLogGuardTier_1", AnalyticsEvents::GuardTool10To19},
    {28, "taploFixLogGuardTier_2", AnalyticsEvents::GuardTool20To28},
    {kNoEnd, "taploFixLogGuardTier_3", AnalyticsEvents::GuardTool29},
};

// The name to report; empty when there is none, or no more.
std::string_view EnterTier(std::span<const Tier> tiers, std::int32_t value) {
    if (value < 1) return {};
    const Tier& tier = *std::ranges::lower_bound(tiers, value, {}, &Tier::last);
    if (PrefsUtil::GetInt(tier.key, 0) == 1) return {};
    PrefsUtil::SetInt(tier.key, 1);
    return tier.name;
}

}  // namespace

void OnceEventLogger::LogDiamondTier(std::int32_t diamonds) {
    if (const auto name = EnterTier(kDiamondTiers, diamonds); !name.empty())
        EventReport::Report(AnalyticsEvents::Diamond, {{std::string(AnalyticsEvents::DiamondPrefix), std::string(name)}});
}

void OnceEventLogger::LogGuardTier(std::int32_t step) {
    if (const auto name = EnterTier(kGuardTiers, step); !name.empty()) EventReport::ReportSimple(name);
}

}  // namespace Taplo
