// Lets those decorations that are seen play one after the other instead of all at once. Each says in its template that it takes
// turns:
//
//     + SkeletonView   skeleton=Common/GiftBox animation=idle
//     + CarouselTurn
#pragma once

#include <vector>

#include "game/framework/singletons/MonoSingleton.h"

namespace engine {
class SkeletonView;
}

namespace Taplo {

class AnimatorCarouselCtrl : public Common::MonoSingleton<AnimatorCarouselCtrl> {
public:
    float waitTime = 1;   // seconds from the end of an animation to the next one
    float delayTime = 2;  // seconds from one beginning to the next, at least

    void AddAnimatorToList(engine::SkeletonView& animator);
    void Update() override;

private:
    void DropDestroyed();
    void PlayNext();

    std::vector<engine::Ref<engine::SkeletonView>> _animators;
    int _currentIndex = -1;  // nobody's turn yet
    float _timer = 0;        // since the current one has played
    float _delayTimer = 0;   // since it began
};

// Enters the animation beside it.
class CarouselTurn : public engine::Component {
public:
    void Created() override;
};

}  // namespace Taplo
