#include "game/ui/page/PageMusic.h"

#include <vector>

#include "engine/loop/Task.h"
#include "engine/scene/ComponentType.h"

namespace Taplo {

static const auto type = engine::Describe<PageMusic>("PageMusic").Field("clip", &PageMusic::clip);

namespace {

constexpr float kPause = 2.5f;  // so long it lingers, and lasts from one page to the next

std::vector<const PageMusic*> showing;  // the newest last
int changes = 0;

// Waits with the game's time, which an advert holds.
engine::Task<> Follow(float after) {
    const int change = ++changes;
    co_await engine::Delay(after);
    if (change != changes) co_return;
    The<SoundHelper>().PlayBackgroundMusic(showing.empty() ? SoundHelper::BackgroundMusic : showing.back()->clip);
}

}  // namespace

void PageMusic::Enabled() {
    if (clip.empty()) return;
    showing.push_back(this);
    Follow(0).Forget();
}

void PageMusic::Disabled() {
    if (std::erase(showing, this) > 0) Follow(kPause).Forget();
}

}  // namespace Taplo
