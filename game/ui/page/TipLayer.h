// The toast: a line of text that unfolds in its place, holds for a moment and folds up. A page that has a better place for it
// than the star bar says so: its "root_node/message_tr".
#pragma once

#include <string_view>

#include "engine/tween/Tween.h"
#include "game/ui/page/PageBase.h"

namespace engine {
class CanvasGroup;
class Label;
class UiButton;
}  // namespace engine

namespace Taplo {

class TipLayer : public PageBase {
public:
    static constexpr std::string_view Path = "Common/TipLayer";
    void Update() override;

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;  // the text
    void OnClosed() override;

private:
    void StartTip(std::string_view text);
    void OnCloseClick();

    Ref<engine::Label> txtTip;
    Ref<engine::UiButton> btnClose;
    Ref<engine::CanvasGroup> canvasGroup;
    engine::Tween _fade, _unfolding;
};

}  // namespace Taplo
