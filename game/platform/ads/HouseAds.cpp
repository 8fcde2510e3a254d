#include "game/platform/ads/HouseAds.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "game/data/TileMatchGameData.h"
#include "game/framework/util/PrefsUtil.h"
#include "game/platform/ads/UIHouseAd.h"
#include "game/ui/page/GameEntry.h"
#include "game/ui/page/PageManager.h"

namespace Taplo {

using Step = AdEvent::Step;

namespace {

struct Poster {
    const char* page;
    int fromLevel = 1;
    const char* entry = nullptr;  // of the game page, if that leads there

    // The player can find by now what it promises.
    bool IsTrue() const {
        const auto* game = DataBase::InUse<TileMatchGameData>();
        const auto* feature = entry ? GameEntry::Find(entry) : nullptr;
        return (game ? game->CurLv : 1) >= fromLevel && (!entry || (feature && feature->IsOffered()));
    }
};
constexpr Poster kPosters[]{
    {"Platform/HouseAd", 6},  // whose board has the first three wheels
    {"Platform/HouseAd2", 1, "checkIn_btn"},
    {"Platform/HouseAd3"},
    {"Platform/HouseAd4"},
};

}  // namespace

static AdInfo InfoOf(AdFormat format, std::string placement) {
    return {"house", format == AdFormat::Rewarded ? "REWARDED" : "INTERSTITIAL", "house", std::move(placement)};
}

// Never the one before, also when the game has ended in between.
std::string HouseAds::NextPoster() {
    constexpr const char* kLast = "_houseAd_poster";
    std::vector<std::string> posters;
    for (const Poster& poster : kPosters)
        if (poster.IsTrue()) posters.push_back(poster.page);
    std::erase(posters, PrefsUtil::GetString(kLast, ""));
    const std::string next = posters[std::size_t(The<engine::Random>().Whole(0, std::int64_t(posters.size()) - 1))];
    PrefsUtil::SetString(kLast, next);
    return next;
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
