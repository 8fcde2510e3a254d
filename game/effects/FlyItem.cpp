#include "game/effects/FlyItem.h"

#include <algorithm>

#include "engine/scene/ComponentType.h"
#include "engine/ui/Image.h"
#include "game/framework/audio/SoundHelper.h"

namespace Taplo {

using engine::Ease;

static const auto type = engine::Describe<FlyItem>("FlyItem").Is<Node>();

void FlyItem::Fly(ItemType what, engine::SpritePtr icon, Flight flight) {
    const float hidden = flight.burst > 0 ? 0 : flight.turn, grows = std::max(flight.burst / 2, 0.15f);
    item = what;
    GetComponents().image->SetEnabled(icon != nullptr);
    GetComponents().image->SetSprite(std::move(icon));
    Object().SetWorldPosition(flight.start);
    SetScale(0).SetRotation(flight.tilt);

    if (flight.burst > 0) MoveToWorld(flight.burst, flight.gather.x, flight.gather.y).SetEase(Ease::OutCubic);
    DelayTime(flight.turn);
    GetSequence().Append(TweenPath(Object(), std::move(flight.way), flight.seconds, false).SetEase(flight.ease));
    CallFunc([this, pitch = flight.pitch] {
        if (pitch > 0) SoundHelper::Instance.PlaySound(SoundHelper::Coin, pitch);
        Destroy();
    });
    Sequence();

    DelayTime(hidden);
    ScaleTo(grows, flight.size).SetEase(Ease::OutBack);
    DelayTime(std::max(flight.burst + flight.turn - hidden - grows, 0.0f));
    ScaleTo(flight.seconds, 1);
    Sequence();

    DelayTime(flight.burst + flight.turn);
    RotateTo(flight.seconds, 0);
    Sequence();
}

}  // namespace Taplo
