// Decides when the player is asked to rate the game: after a won level, at most once a day, and never again once he has rated it
// from the settings. Stores want no question in front of their card, so that comes at once.
#pragma once

#include "engine/core/Task.h"
#include "game/framework/util/PrefsUtil.h"

namespace Taplo {

class ReviewMgr {
public:
    static bool CanRate();  // there is a store, and he has not done it yet
    static bool CanShowReview() { return CanRate() && !IsTodayReviewOpened(); }
    static bool ShowAfterWin(int level);  // true when the card was due; the store may still keep it back
    static engine::Task<> LaunchReview();

    static bool IsReviewFinished() { return PrefsUtil::GetBool("ReviewFinished", false); }
    static void SetReviewFinished(bool value) { PrefsUtil::SetBool("ReviewFinished", value); }
    static bool IsTodayReviewOpened() { return PrefsUtil::GetBool("TodayReviewOpened", false); }
    static void SetTodayReviewOpened(bool value) { PrefsUtil::SetBool("TodayReviewOpened", value); }
};

}  // namespace Taplo
