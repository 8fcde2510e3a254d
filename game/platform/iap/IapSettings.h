// Where the account and payment server is. The build brings "Dador/Settings/IapSettings.json"; without it nobody is asked and
// only the store sells.
#pragma once

#include <string>

#include "game/framework/core/SettingsBase.h"

namespace Taplo {

struct IapSettings : SettingsBase {
    std::string rootUrl;  // https://..., without a slash at the end
    std::string signKey;  // part of the server's format. Every copy of the game has it, so it proves nothing
};
void RegisterIapSettings(engine::Assets& assets);  // teaches the asset system to read them

}  // namespace Taplo
