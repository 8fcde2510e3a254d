// Whoever taps twice, unsure whether the game has heard him, means what was there before. So when a page has come or gone,
// what costs something rests until nobody can mean the old one any more, on every page and on the game page. So does the veil,
// where a tap closes the page above it. All else answers at once.
#pragma once

#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace Taplo {

class PageBase;

// On each button that takes something: an advert's time, one of what the player has. Or on the sign there that says so:
//
//     AdBadge                     size=64x64
//       + Costs
struct Costs : engine::Component {};

class SecondTaps : public engine::Tracked {
public:
    void Follow();                                     // the page on top may be another one
    bool IsMeant(const engine::SceneObject& touched);  // by a finger that comes down there now

private:
    engine::Ref<PageBase> _top;
    engine::Tween _rest;  // since one can see what is there now
    double _lastTap = 0, _tapBefore = 0;
};

}  // namespace Taplo
