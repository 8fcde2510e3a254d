#include "game/effects/EffMutilText.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/ui/page/Bind.h"

namespace Taplo {

static const auto type = engine::Describe<EffMutilText>("EffMutilText").Is<Node>();

void EffMutilText::OnSetup() {
    static constexpr Elements kElements{Element<&EffMutilText::_txtNum>("num_txt")};
    Bind(*this, kElements);
}

void EffMutilText::ShowText(const std::string& text) { _txtNum->SetText(text); }

}  // namespace Taplo
