// What happens and what the player does, as lines of text:
//
//     start                        # until the board stands; what follows # is a note
//     level 12                     # deals another one
//     give Diamond 500
//     time 86400                   # so many seconds go by at once; seed 3: other luck
//     open Awards/UICommonReward [2, 500]
//     film 1.0                     # "film" before a time or any other line takes pictures meanwhile
//     film tap claim_btn           # an element by its name, or a place in the picture: 540,960
//     drag 200,900 800,900 0.5     # in half a second
//     film play win                # or lose, or so many tiles: play 3
//     type Hello
//     key back                     # or enter, backspace
//     wait 0.5
//     picture after                # a single one, after.png
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/workbench/Options.h"

namespace workbench {

struct ScriptLine {
    int number;
    bool isFilmed;
    std::string deed;
    Options words;  // that follow it
};

// "film 1.0" is read as "film wait 1.0".
std::vector<ScriptLine> ReadScript(std::string_view text);

}  // namespace workbench
