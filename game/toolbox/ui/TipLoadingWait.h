// A bar that fills in one second under the word "Loading", then hides itself and calls back.
#pragma once

#include <functional>

#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class TipLoadingWait : public engine::Component {
public:
    // Set by the template.
    engine::Ref<engine::SceneObject> localLoading;
    engine::Ref<engine::Image> slider;
    engine::Ref<engine::Label> loadingTxt;

    void Show(std::function<void()> onDone = nullptr);

    void Disabled() override { End(); }

private:
    void End();

    engine::Tween _bar;
    bool _isShown = false;
};

}  // namespace Taplo
