#include "game/ui/page/PageMusic.h"

#include "engine/core/Task.h"
#include "engine/scene/ComponentType.h"
#include "game/framework/audio/SoundHelper.h"

namespace Taplo {

static const auto type = engine::Describe<PageMusic>("PageMusic");

namespace {

constexpr float kPause = 2.5f;  // so long it lingers, and lasts from one game to the next

int games = 0;  // that are open
int changes = 0;

// Waits with the game's time, which an advert holds.
engine::Task<> Follow(float after) {
    const int change = ++changes;
    co_await engine::Delay(after);
    if (change == changes)
        The<SoundHelper>().PlayBackgroundMusic(games > 0 ? SoundHelper::GamesMusic : SoundHelper::BackgroundMusic);
}

}  // namespace

void PageMusic::Created() {
    ++games;
    Follow(0).Forget();
}

void PageMusic::Destroyed() {
    --games;
    Follow(kPause).Forget();
}

}  // namespace Taplo
