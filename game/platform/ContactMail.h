// A mail to those who made the game, which the player's own mail app opens: to whom, about what, and what helps them to help.
#pragma once

#include "game/framework/core/SettingsBase.h"

namespace Taplo {

struct ContactSettings : SettingsBase {
    std::string targetEmail, defaultSubject;
};

struct ContactMail {
    static std::string Address(const ContactSettings& settings);  // "mailto:..."
};

}  // namespace Taplo
