// On what has a music of its own, as the pages of the small games and of all rewards do. It plays for as long as that shows;
// then the board's goes on where it stopped.
//
//     UISlots              stretch
//       + PageMusic
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/framework/audio/SoundHelper.h"

namespace Taplo {

class PageMusic : public engine::Component {
public:
    std::string clip{SoundHelper::GamesMusic};  // without one the music stays as it is

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace Taplo
