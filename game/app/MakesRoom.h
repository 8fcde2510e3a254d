// Pages have their titles where the currency bar lies. While one of its counters stands before the page, what it would cover is
// gone, as the page's file says:
//
//     root_node
//       + MakesRoom               part=title_node
#pragma once

#include "engine/scene/Component.h"

namespace Taplo {

class MakesRoom : public engine::Component {
public:
    engine::Ref<engine::SceneObject> part;  // it leaves, and comes back, by its Entrance

    void Update() override;

private:
    static constexpr float kLeave = 0.2f;
    float _seconds = kLeave;  // for which there has been no room
};

}  // namespace Taplo
