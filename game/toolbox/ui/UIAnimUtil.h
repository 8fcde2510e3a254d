// How pop-ups and their parts come and go. Durations and delays are seconds; the callback may be left out.
#pragma once

#include <functional>

#include "game/ui/node/Node.h"

namespace Taplo {

struct UIAnimUtil {
    // Grows from nothing in the middle of its parent, with a bounce.
    static void FadeInScale(Node& node, engine::Vec2 pivot, float duration, float delay, float scale,
                            std::function<void()> call = nullptr);
    // Grows where it stands, and swings.
    static void FadeInScaleRotate(Node& node, float duration, float delay, float scale, std::function<void()> call = nullptr);
    // Shrinks away and is hidden; then the callback, which closes the page as a rule.
    static void FadeOutScale(Node& node, float duration, float delay, std::function<void()> call = nullptr);
};

}  // namespace Taplo
