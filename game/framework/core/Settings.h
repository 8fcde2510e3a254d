// What the framework's services can be set to. Each kind lies in a readable file: assets/Dador/Settings/<kind>.json.
#pragma once

#include <string>

#include "game/framework/core/SettingsBase.h"

namespace Taplo {

struct DataSettings : SettingsBase {
    std::string dataRootPath = "GameSaveData";  // in the save folder
    bool isAesCrypted = true;
    std::string aesCryptKey;  // 16 letters. Empty in the file: the build brings the key, or one is made for this device
};

struct CfgSettings : SettingsBase {
    std::string cfgAssetsLoadPath = "Dador/Cfgs";    // the tables
    std::string localFontsLoadPath = "Dador/Fonts";  // the languages' fonts
};

struct PageSettings : SettingsBase {
    bool isClearUIOnSceneUnload = true;      // a scene's end closes the pages that allow it
    bool isUICameraTargetLayerMask = false;  // puts every page on the layer uiLayer
    int uiLayer = 5;
};

struct ResSettings : SettingsBase {
    std::string netResCachePath = "NetResources";  // what stays of the files from the web, beside the saves
};

// Teaches the asset system to read these files.
void RegisterFrameworkAssets(engine::Assets& assets);

}  // namespace Taplo
