// An advert of our own that shows beside the game: at the lower edge, or where the page that asks for it has room.
#pragma once

#include "game/ui/page/PageBase.h"

namespace Taplo {

class UIHouseBanner : public PageBase {
public:
    engine::Vec2 from;  // how far beside its place it begins and ends; set by the template. None: it pops

protected:
    void OnStart() override { from == engine::Vec2() ? Appear() : Appear({.from = from, .to = from}); }
};

}  // namespace Taplo
