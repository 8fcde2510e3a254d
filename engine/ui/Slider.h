// A value that the player sets with a finger.
#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace engine {

class Slider : public Component {
public:
    Ref<SceneObject> fill;  // stretches to the value
    Ref<SceneObject> handle;
    float low = 0, high = 1;
    bool isWhole = false;  // whole numbers only
    bool isInteractable = true;
    std::function<void(float)> onChanged;

    float Value() const { return _value; }
    void SetValue(float value);

    void Created() override;
    unsigned Taking() const override { return TakesPress | TakesDrag; }
    void PointerDown(const PointerEvent& event) override;
    void Drag(const PointerEvent& event) override;

private:
    void Follow(const PointerEvent& event);
    void Show();
    float _value = 0;
};

}  // namespace engine
