// A lamp of a ring. It is lit while its light shows:
//
//     lamp_0
//       + SpinLightCell  _imgLight=light_img
//       light_img
#pragma once

#include "game/ui/node/Node.h"

namespace Taplo {

class SpinLightCell : public Node {
public:
    engine::Ref<engine::SceneObject> _imgLight;  // given by the template

    void LightOn() { _imgLight->SetActive(true); }
    void LightOff() { _imgLight->SetActive(false); }
    void SwitchLight() { _imgLight->SetActive(!_imgLight->IsActiveSelf()); }
    void Blink(float seconds);  // without end: on and off, so long each
};

}  // namespace Taplo
