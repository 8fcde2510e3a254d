// What happens and what the player does, as lines of text:
//
//     start                          # until the player has something to do; what follows # is a note
//     open Debug/UIWidgets ["Ada"]
//     film 0.5                       # "film" before a time or any other line takes pictures meanwhile
//     drag slider 400,200 0.5        # an element by its name, or a place in the picture; in half a second
//     tap name_input
//     type  Lovelace
//     key enter                      # or back, backspace
//     picture widgets                # a single one, widgets.png
//     film tap close_btn
//     wait 0.5
//     give Diamond 500
//     time 86400                     # so many seconds go by at once
//     seed 3                         # other luck
//     adverts late                   # or none, broken, silent, twice, fine
//     level 12                       # is dealt
//     film play 3                    # tiles; or win, or lose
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
