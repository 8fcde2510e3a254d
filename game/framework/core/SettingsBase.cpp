#include "game/framework/core/SettingsBase.h"

namespace Taplo {

std::string SettingsBase::SettingsName() const { return engine::ShortTypeName(typeid(*this)); }

}  // namespace Taplo
