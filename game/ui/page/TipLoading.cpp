#include "game/ui/page/TipLoading.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Canvas.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<TipLoading>("TipLoading").Is<PageBase>().Page();

void TipLoading::OnCreate() { BindCom(); }

void TipLoading::BindCom() {
    static constexpr Elements kElements{
        Element<&TipLoading::_veil>(""),
        Element<&TipLoading::_tipNode>("tip_node"),
    };
    Bind(*this, kElements);
}

void TipLoading::OnStart() { engine::TweenAlpha(*_veil, 1, 0.2f); }

void TipLoading::Show() {
    _tipNode->Create();
    _tipNode->RotateBy(0.5f, 270).SetEase(engine::Ease::Linear);
    _tipNode->Repeat(engine::LoopType::Incremental);
    _tipNode->Sequence();
}

void TipLoading::Hide() {
    _tipNode->StopTweens(false);
    _tipNode->Destroy();
    Close();
}

}  // namespace Taplo
