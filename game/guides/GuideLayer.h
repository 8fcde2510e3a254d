// Base of the guides that players meet. Everything is dark but the one thing that a guide speaks of, a hand taps there, and the
// game waits for the player: whoever asked for the guide hears whether he goes on to that thing. A tap beside it ends the guide,
// and so it does when that thing goes. TutorialManager opens them.
#pragma once

#include <functional>

#include "game/guides/GuideController.h"
#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;

class GuideLayer : public PageBase {
public:
    using CallBack = std::function<void(bool goesOn)>;

    GuideShape shape = GuideShape::Rect;  // of the window; given by the template

    void Show(engine::SceneObject& target, CallBack callBack);
    void Update() override;

protected:
    void OnCreate() override;
    void OnStart() override { Appear(); }
    void OnBackKey() override { OnBtnClose(); }
    void OnTapBeside() override;
    virtual void OnBtnNext();
    virtual void OnBtnClose() { End(); }
    void Answer(bool goesOn);  // once for each thing shown

private:
    void EnableMaskButton();
    void End();

    Ref<GuideController> _guide;
    Ref<Button> _nextBtn, _closeBtn;
    engine::Sequence _release = engine::Sequence::None();
    CallBack _callBack;
};

}  // namespace Taplo
