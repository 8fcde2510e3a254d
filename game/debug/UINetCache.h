// A page that shows pictures from the web, and whether they had to be fetched.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class InputField;
class Label;
}  // namespace engine

namespace Taplo {

class Button;

class UINetCache : public PageBase {
protected:
    void OnCreate() override;
    void OnStart() override { Appear(); }
    void OnTapBeside() override { Leave(); }
    void OnRelease() override;

private:
    Task<> OnShowBtn();
    void OnClearBtn();

    Ref<engine::InputField> _urlInput;
    Ref<engine::Image> _pictureImg;
    Ref<engine::Label> _resultTxt;
    Ref<Button> _showBtn, _clearBtn, _closeBtn;
};

}  // namespace Taplo
