// The way in which every page shows an advert for a reward:
//
//     Task<> UIDoubleAward::OnBtnAd() {
//         if (co_await WatchAdvert(*this, "doubleAward", {RewardType::Coin, _amount})) Pay(2 * _amount);
//     }
//
// True once the reward is earned, which is a moment before the advert closes: pay at once, and the game goes on from there when
// the player is back. Until then no button of the page answers. When there is no advert to watch, the player is told.
#pragma once

#include "game/platform/ads/AdMediation.h"
#include "game/ui/page/PageBase.h"

namespace Taplo {

// `source` tells the services what the advert is for. The prize stands in adverts of our own.
Task<bool> WatchAdvert(PageBase& page, std::string source, AdPrize prize = {});

}  // namespace Taplo
