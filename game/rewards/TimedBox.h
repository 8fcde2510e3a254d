// A box on the game page that can be opened when its time has come. However many there are, one opens after the other.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/core/Task.h"
#include "game/rewards/BoxAwardMgr.h"
#include "game/ui/widgets/Button.h"

namespace engine {
class Label;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class TimedBox : public Button {
public:
    // Given by the template.
    engine::Ref<engine::Label> _txtCd;  // the time left, or "Tomorrow"
    engine::Ref<engine::SkeletonView> _spine;
    engine::Ref<engine::SceneObject> _ready;  // shows while it can be opened

    void OnSetup() override;
    void Enabled() override;
    void Update() override;

protected:
    struct Animations {
        std::string_view waits, isReady, opens;
    };
    explicit TimedBox(Animations animations) : _animations(animations) {}

    virtual BoxState State() = 0;
    virtual int SecondsLeft() = 0;
    virtual bool Draw() = 0;            // what it holds is the player's from here on; false when it stays closed
    virtual engine::Task<> Show() = 0;  // on a page; completes when the player is done with it
    virtual std::string_view WhyNot() = 0;

    void OnBtnBox();

private:
    engine::Task<> OpenBox();
    void RefreshBox();

    const Animations _animations;
    std::int64_t _lastLook = 0;             // at the clock
    std::optional<BoxState> _boxState;      // that it shows
    bool _isMoving = false;                 // it springs open
    static inline engine::Task<> _opening;  // of whichever the player has tapped
};

}  // namespace Taplo
