#include "game/framework/core/CfgManager.h"

namespace Taplo {

void CfgManager::OnInit() {
    CurrentLanguage.Subscribe(engine::Bind<&CfgManager::OnLanguageChanged>(this));
    _cfgSettings = &SettingsBase::GetSettingsOrDefaults<CfgSettings>();
}

void CfgManager::OnLanguageChanged(const SystemLanguage& language) {
    for (auto& [name, table] : _tables) table->ApplyLanguage(language);
}

}  // namespace Taplo
