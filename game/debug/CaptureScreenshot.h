// The C key keeps a picture of what is on the screen, twice as fine, in the folder of the game's saves: IMG0.PNG, IMG1.PNG...
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class CaptureScreenshot : public engine::Component {
public:
    void Created() override;

private:
    bool OnKey(char letter);
    void Capture();

    int _shotIndex = 0;  // of the next file, unless its name is taken
};

}  // namespace Taplo
