#include "game/data/LanguageObserver.h"

#include "game/framework/core/CfgManager.h"

namespace Taplo {

void LanguageObserver::Created() {
    InitObserver();
    CfgManager::Instance()->CurrentLanguage.Subscribe(engine::Bind<&LanguageObserver::OnLanguageChanged>(this));
}

}  // namespace Taplo
