// The suitcase on the game page. It opens every few minutes, ten times a day.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/loop/Task.h"
#include "game/rewards/BoxAwardMgr.h"
#include "game/ui/widgets/Button.h"

namespace engine {
class Label;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class ActivityBox : public Button {
public:
    // Given by the template.
    engine::Ref<engine::Label> _txtCd;  // the time left, or "Tomorrow"
    engine::Ref<engine::SkeletonView> _spine;
    engine::Ref<engine::SceneObject> _ready;  // shows while it can be opened

    void OnSetup() override;
    void Enabled() override;
    void Update() override;

private:
    void OnBtnBox();
    engine::Task<> OpenBox();
    void RefreshBox();

    std::int64_t _lastLook = 0;         // at the clock
    std::optional<BoxState> _boxState;  // that it shows
    bool _isMoving = false;             // it springs open
    engine::Task<> _opening;            // until the player is done with what was in it
};

}  // namespace Taplo
