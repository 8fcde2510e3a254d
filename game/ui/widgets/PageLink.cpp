#include "game/ui/widgets/PageLink.h"

#include "engine/scene/ComponentType.h"
#include "game/ui/Dador.h"
#include "game/ui/widgets/ButtonUtil.h"

namespace Taplo {

static const auto type =
    engine::Describe<PageLink>("PageLink").Field("page", &PageLink::page).Field("argument", &PageLink::argument);

void PageLink::Created() {
    ButtonUtil::SetBtnFunc(AddNode<Button>(Object()),
                           [page = page, argument = argument] { Dador::OpenPageAndForget(page, argument); });
    if (!PageManager::HasPage(page)) Object().SetActive(false);
}

}  // namespace Taplo
