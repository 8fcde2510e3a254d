// The words in animations are in the player's language.
#include "engine/anim/SkeletonView.h"
#include "game/data/RegionLocaleMgr.h"

namespace Taplo {

[[maybe_unused]] static const bool isSet = [] {
    engine::SkeletonView::translate = [](const std::string& text) { return RegionLocaleMgr::GetText(text); };
    return true;
}();

}  // namespace Taplo
