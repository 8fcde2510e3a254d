#include "game/platform/ads/HouseAds.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "game/platform/ads/UIHouseAd.h"
#include "game/ui/page/GameEntry.h"
#include "game/ui/page/PageManager.h"

namespace Taplo {

using Step = AdEvent::Step;

static AdInfo InfoOf(AdFormat format, std::string placement) {
    return {"house", format == AdFormat::Rewarded ? "REWARDED" : "INTERSTITIAL", "house", std::move(placement)};
}

std::string HouseAds::NextPoster() {
    std::vector<std::string> posters{"Platform/HouseAd", "Platform/HouseAd3"};
    const auto* days = GameEntry::Find("checkIn_btn");
    if (days && days->IsOffered()) posters.push_back("Platform/HouseAd2");  // promises the gifts of all seven days
    std::erase(posters, _poster);
    return _poster = posters[std::size_t(The<engine::Random>().Whole(0, std::int64_t(posters.size()) - 1))];
}

void HouseAds::Load(AdFormat format) {
    Report({faults.hasNone ? Step::LoadFailed : Step::Loaded, format, 0, InfoOf(format, "")}).Forget();
}

Task<> HouseAds::Play(AdFormat format, AdRequest request) {
    const int turn = ++_places[format].turn;
    const auto report = [&](Step step, std::string error = "") {
        Report({step, format, request.number, InfoOf(format, request.placement), std::move(error)}).Forget();
    };
    if (faults.delay > 0) co_await engine::DelayUnscaled(faults.delay);
    if (turn != _places[format].turn) co_return;  // it would close the one that shows by now
    if (faults.cannotShow) co_return report(Step::DisplayFailed, "CannotShow");

    const bool hasPrize = format == AdFormat::Rewarded;
    const auto page = co_await The<PageManager>().OpenPage(
        NextPoster(), hasPrize ? PageArgs::Of(request.prize.type, request.prize.amount) : PageArgs());
    if (turn != _places[format].turn) co_return page->Close();
    _places[format].page = page;
    const auto closing = page->WaitForClose();
    report(Step::Displayed);
    report(Step::RevenuePaid);
    if (auto* advert = dynamic_cast<UIHouseAd*>(page.Get()); advert && co_await advert->WaitForEnd() && hasPrize) {
        _promised = request.number;
        report(Step::Rewarded);
    }
    co_await closing;
    report(Step::Hidden);
}

Task<> HouseAds::Report(AdEvent event) {
    if (faults.delay > 0) co_await engine::DelayUnscaled(faults.delay);
    for (int i = 0; i < faults.answers; ++i) onEvent.Raise(event);
}

// One that shows already is the player's to close.
void HouseAds::Hide(AdFormat format) { ++_places[format].turn; }

bool HouseAds::IsCovering() const {
    return std::ranges::any_of(_places, [](const auto& entry) {
        const Place& place = entry.second;
        return place.page && !place.page->IsClosed();
    });
}

}  // namespace Taplo
