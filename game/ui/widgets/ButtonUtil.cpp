#include "game/ui/widgets/ButtonUtil.h"

#include "engine/anim/SkeletonView.h"
#include "game/framework/audio/SoundHelper.h"

namespace Taplo {

static BtnFunc WithClick(BtnFunc handler) {
    return [handler = std::move(handler)] {
        if (ButtonUtil::playClick) ButtonUtil::playClick();
        handler();
    };
}

Button& ButtonUtil::SetBtnFunc(Ref<Button> button, BtnFunc handler) {
    return SetBtnNoMusicFunc(button, WithClick(std::move(handler)));
}

engine::UiButton& ButtonUtil::SetBtnFunc(Ref<engine::UiButton> button, BtnFunc handler) {
    button->onClick = {WithClick(std::move(handler))};
    return *button;
}

Button& ButtonUtil::SetBtnNoMusicFunc(Ref<Button> button, BtnFunc handler) {
    button->pointerClick.RemoveAllListeners();
    button->pointerClick.AddListener(std::move(handler));
    return *button;
}

void ButtonUtil::Refuse(Button& button) {
    button.OnError();
    The<SoundHelper>().PlayErrorClick();
}

engine::SkeletonView& ButtonUtil::SetAnimation(Ref<engine::SkeletonView> view, std::string_view name, int track, bool loop) {
    return view->SetAnimation(track, name, loop);
}

}  // namespace Taplo
