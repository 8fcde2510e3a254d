// A page to try what the camera can do with its picture, on small things that move: blur, grey, glow, knocks and trembling.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Slider;
}

namespace Taplo {

namespace Post {
class Bloom;
class Blur;
class Grayscale;
}  // namespace Post
class Button;

class UICamera : public PageBase {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    void Show();  // what the sliders say

    Ref<Post::Blur> _blur;
    Ref<Post::Grayscale> _gray;
    Ref<Post::Bloom> _bloom;
    Ref<engine::Slider> _blurSlider, _graySlider, _bloomSlider;
    Ref<Button> _knockBtn, _trembleBtn, _closeBtn;
};

}  // namespace Taplo
