// The one way to whatever exists once, be it a service, a manager or the board.
//
//     The<SlotsManager>().Open();                                       // it is there, or made on first use
//     if (auto* board = BoardManager::Find()) board->StartNewGame();    // what comes and goes: null while there is none
//
// Each class has a Find, mostly from one of the bases beside this file.
#pragma once

#include "engine/core/Service.h"

namespace Taplo {

using engine::The;

}  // namespace Taplo
