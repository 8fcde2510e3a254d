#include "game/ui/guides/UITutorial.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/data/LocalizationText.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/GuideMask.h"

namespace Taplo {

static const auto type = engine::Describe<UITutorial>("UITutorial").Is<PageBase>().Page();

void UITutorial::OnCreate() {
    GuidePage::OnCreate();
    static constexpr Elements kElements{
        Element<&UITutorial::_handSpine>("mask_tr/hand_spine"),
        Element<&UITutorial::_tipNode>("tip_node"),
        Element<&UITutorial::_tipTxt>("tip_node/tip_txt"),
    };
    Bind(*this, kElements);
}

void UITutorial::Show(engine::SceneObject& target, std::string_view tip, CallBack callBack, bool showHand, bool showMask) {
    GuidePage::Show(target, std::move(callBack));
    _guideMask->SetDark(showMask);
    _handSpine->SetActive(showHand);
    _tipNode->SetActive(!tip.empty());
    if (!tip.empty()) LocalizationText::Show(*_tipTxt, tip);
}

// Nobody skips a step that he has not seen yet.
void UITutorial::OnBtnNext() {
    if (_guideMask->HasArrived()) Answer(true);
}

}  // namespace Taplo
