// A mail to those who made the game, which the player's own mail app opens: to whom, about what, and what helps them to help.
#pragma once

#include "game/platform/PublisherSettings.h"

namespace Taplo {

struct ContactMail {
    static std::string Address(const PublisherSettings& settings);  // "mailto:..."
};

}  // namespace Taplo
