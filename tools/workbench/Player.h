// What a player sees and touches. Every touch takes the road of a real one.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/tilematch/rules/TileBoard.h"
#include "game/ui/page/PageBase.h"

namespace workbench {

// Those that show, the topmost first.
std::vector<Taplo::PageBase*> ShownPages();

// Where to touch the element, in pixels: a name or path on the topmost page that shows one. Throws when something covers it.
engine::Vec2 TouchPlace(std::string_view element);

// The page that the finger meets in the middle of the screen, so that the game does not go on below it; or null.
Taplo::PageBase* CoveringPage();
// What a player could try: all that takes clicks or is there to be rubbed, on that page, or where there is none on all that show.
// What leads on comes last.
std::vector<const engine::SceneObject*> Touchables();
// With a finger, after scrolling there if need be; what takes drags is rubbed all over. False when a player can't see or reach
// it: it is covered, or lies beside the screen or below a notch.
bool Touch(const engine::SceneObject& element);

// Touches what leads on from there: an element with tag=leadsOn in the page's file, of several the first that can be touched.
// A page that goes on by itself marks its top element. False when none can be touched. Throws when the file marks none.
bool LeadOn(const Taplo::PageBase& page);
// Touches what bears a mark there (tag=toCollect): something waits behind it. False when nothing does.
bool Collect(const Taplo::PageBase& page);

// Wants to know what every button does.
class Curiosity {
public:
    // Touches the button that he has touched least, and less often than that; rather one that does not lead on. False when
    // none shows.
    bool Touch(int times);

private:
    std::map<std::pair<std::string, int>, int> _touches;  // by the button's path, and its number among those alike
};

// The board that waits for a pick, or null.
const Taplo::TileBoard* ReadyBoard();
void PickTile(Taplo::TileId tile);

// Picks that bring the board to that end, in their order. Throws when there seem to be none.
std::vector<Taplo::TileId> PicksTo(Taplo::BoardState end, const Taplo::TileBoard& board);

}  // namespace workbench
