// The toolkit's plain button. The game's own Button may stand beside it and mirrors its switch here.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

struct Material;

class UiButton : public Component {
public:
    bool isInteractable = true;
    Color disabledTint{0.78f, 0.78f, 0.78f, 0.75f};  // for the graphics on its object while it is off

    std::vector<std::function<void()>> onClick;  // added by code
    void Click();                                // as if tapped; nothing while it is off
    bool IsInteractable() const;                 // its own switch and that of all groups above

    void Enabled() override { ShowSwitch(); }
    void LateUpdate() override { ShowSwitch(); }
    unsigned Taking() const override { return TakesPress | TakesClick; }
    void PointerClick(const PointerEvent&) override { Click(); }

private:
    void ShowSwitch();
    std::shared_ptr<const Material> _offLook;  // while it shows as off
    std::shared_ptr<const Material> _onLook;
};

}  // namespace engine
