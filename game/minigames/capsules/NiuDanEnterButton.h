// Opens the capsule machine from other screens, and says how many capsules are left today: see AttachEntry of the manager.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace Taplo {

class NiuDanEnterButton : public engine::Component {
public:
    static constexpr const char* Path = "NiuDan/niuDanEnterButton";

    void Created() override;
    void Update() override;

private:
    void OnEnterClick();

    engine::Ref<engine::Label> _txtCount;
};

}  // namespace Taplo
