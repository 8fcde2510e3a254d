#include "game/ui/guides/GuidePage.h"

#include "engine/scene/ComponentType.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/ui/page/Bind.h"
#include "game/ui/page/PageManager.h"
#include "game/ui/widgets/Button.h"
#include "game/ui/widgets/GuideMask.h"

namespace Taplo {

static const auto suitcase = engine::Describe<UITutorialSuitcaseProgress>("UITutorialSuitcaseProgress").Is<PageBase>().Page();
static const auto fragment = engine::Describe<UITutorialFragmentEnter>("UITutorialFragmentEnter").Is<PageBase>().Page();

void GuidePage::OnCreate() {
    static constexpr Elements kElements{
        Element<&GuidePage::_guideMask>("mask_tr"),
        Element<&GuidePage::_nextBtn>("next_btn"),
    };
    Bind(*this, kElements);
    _nextBtn->pointerDown.AddListener([this] { OnBtnNext(); });  // the real thing doesn't wait for the finger to lift either
    if (auto* close = Object().Find("close_btn")) ButtonUtil::SetBtnFunc(AddNode<Button>(*close), [this] { OnBtnClose(); });
}

void GuidePage::Show(engine::SceneObject& target, CallBack callBack) {
    _callBack = std::move(callBack);
    _guideMask->SetGuide(target);
    SoundHelper::Instance.PlaySound(SoundHelper::GuideShow);
}

// A page that was on its way when the guide came covers what it speaks of.
void GuidePage::Update() {
    if (!IsLeaving() && engine::The<PageManager>().TopPage(Layer() - 1)) OnBtnClose();
}

void GuidePage::OnBtnNext() {
    SoundHelper::Instance.PlayClick();
    Leave();
    Answer(true);
}

void GuidePage::OnBtnClose() {
    Leave();
    Answer(false);
}

void GuidePage::Answer(bool goesOn) {
    if (const auto callBack = std::exchange(_callBack, nullptr)) callBack(goesOn);
}

}  // namespace Taplo
