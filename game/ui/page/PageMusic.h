// On the page of a small game: the board's music makes way for that of the games until the page has gone, also while another one
// covers it. Then the board's goes on where it stopped.
//
//     UISlots              stretch
//       + PageMusic
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class PageMusic : public engine::Component {
protected:
    void Created() override;
    void Destroyed() override;
};

}  // namespace Taplo
