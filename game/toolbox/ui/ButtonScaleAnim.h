// Lets the toolkit's plain button sink under the finger. It stands beside the button in a template.
#pragma once

#include <functional>

#include "engine/scene/SceneObject.h"
#include "game/ui/widgets/Button.h"

namespace engine {
class UiButton;
}

namespace Taplo {

class ButtonScaleAnim : public engine::Component {
public:
    struct ButtonScale {
        ButtonScaleParameter onPointerDown{0.95f, 0.1f};
        ButtonScaleParameter onPointerUp{1.0f, 0.05f};
    };
    ButtonScale buttonScale;
    bool isScaleRect = false;  // changes the rectangle's size, for elements whose content must not be scaled

    virtual void OnTip(std::function<void()> action = nullptr);    // shakes, acts, bounces, acts again
    virtual void OnError(std::function<void()> action = nullptr);  // shakes its head, then acts

    void Started() override;
    unsigned Taking() const override { return engine::TakesPress; }
    void PointerDown(const engine::PointerEvent&) override;
    void PointerUp(const engine::PointerEvent&) override;

    template <ButtonScaleParameter ButtonScale::* Entry>
    void SetScaleOf(engine::Vec2 scaleAndTime) {
        buttonScale.*Entry = {scaleAndTime.x, scaleAndTime.y};
    }

protected:
    virtual void DoPointerDown() { OnPointerDownScale(); }
    virtual void DoPointerUp() { OnPointerUpScale(); }
    virtual void OnPointerDownScale();
    virtual void OnPointerUpScale();

private:
    bool IsButtonOn() const;
    void StopTweens();

    engine::Ref<engine::UiButton> _uiButton;
    engine::Ref<engine::SceneObject> _scaleTarget;
    engine::Ref<engine::RectLayout> _rect;
    engine::Vec2 _restSize;  // at the first press, and kept from then on
    bool _hasRestSize = false;
};

}  // namespace Taplo
