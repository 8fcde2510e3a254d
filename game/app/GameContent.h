// Players get new pictures, pages, tables, texts, levels and sounds without a new build: quietly while they play, to be there at
// the next start. ./workbench content makes what has to lie on the web server.
#pragma once

#include <memory>

#include "engine/assets/RemoteContent.h"
#include "game/framework/core/SettingsBase.h"

namespace Taplo {

struct ContentSettings : SettingsBase {
    std::string address;    // https://...
    std::string publicKey;  // 64 digits
};

// Before any other asset is loaded.
std::unique_ptr<engine::RemoteContent> OpenRemoteContent();

}  // namespace Taplo
