// Base of the guides. Everything is dark but the one thing that a guide speaks of, a hand taps there, and the game waits for the
// player: whoever asked for the guide hears whether he goes on, or has ended it. TutorialManager opens them.
#pragma once

#include <functional>

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;
class GuideMask;

class GuidePage : public PageBase {
public:
    using CallBack = std::function<void(bool goesOn)>;

    void Show(engine::SceneObject& target, CallBack callBack);
    void Update() override;

protected:
    void OnCreate() override;
    void OnStart() override { Appear(); }
    void OnBackKey() override { OnBtnClose(); }
    virtual void OnBtnNext();
    void OnBtnClose();
    void Answer(bool goesOn);  // once for each thing shown

    Ref<GuideMask> _guideMask;
    Ref<Button> _nextBtn;

private:
    CallBack _callBack;
};

// Points at the suitcase on the game page.
class UITutorialSuitcaseProgress : public GuidePage {
public:
    static constexpr const char* Path = "Game/Prefab/UITutorialSuitcaseProgress";
};

// Points at the way to the collection.
class UITutorialFragmentEnter : public GuidePage {
public:
    static constexpr const char* Path = "Fragment/UITutorialFragmentEnter";
};

}  // namespace Taplo
