// What the framework's services can be set to. Each kind lies in a readable file: assets/Dador/Settings/<kind>.json.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "game/framework/core/SettingsBase.h"

namespace Taplo {

struct DadorSettings : SettingsBase {
    std::string resManager = "Dador.Res.ResManager";
    std::vector<std::string> otherManagers;
    bool hotFix = false;
    std::vector<std::string> customerDefineSymbols;

    bool IsFade() const override { return false; }
    int PriotyInWindow() const override { return -1; }
    std::string SettingsName() const override { return "主要设置"; }
};

struct DataSettings : SettingsBase {
    std::string dataRootPath = "GameSaveData";  // in the save folder
    bool isAesCrypted = true;
    std::string aesCryptKey;  // 16 letters. Empty in the file: the build brings the key, or one is made for this device

    int PriotyInWindow() const override { return 1; }
    std::string SettingsName() const override { return "存档设置"; }
};

struct CfgSettings : SettingsBase {
    std::string cfgAssetDir = "Resources/Dador/Cfgs";
    std::string cfgCodeNamespace = "Taplo.Application.Cfg";
    std::string cfgAssetsLoadPath = "Dador/Cfgs";    // the tables
    std::string localFontsLoadPath = "Dador/Fonts";  // the languages' fonts

    int PriotyInWindow() const override { return 2; }
    std::string SettingsName() const override { return "游戏配置路径设置"; }
};

struct ResSettings : SettingsBase {
    std::string aaRootAssetPath = "assets";
    std::string netResCachePath = "NetResources";  // in the save folder: what was downloaded
    bool isShowWarnning = true;
    std::vector<std::string> commonAssetsGroup{"Common"};

    int PriotyInWindow() const override { return 3; }
    std::string SettingsName() const override { return "资源管理器设置"; }
};

struct PageSettings : SettingsBase {
    engine::Vec2 targetScreenSize{1080, 1920};
    bool isClearUIOnSceneUnload = true;  // a scene's end closes the pages that allow it
    int orderSpace = 200;
    int cameraDepth = 1;
    std::string cameraClearFlags = "DepthOnly";
    bool isUICameraTargetLayerMask = false;  // puts every page on the layer uiLayer
    bool orthographic = false;
    int cameraCullingMask = 1 << 5;
    int uiLayer = 5;

    int PriotyInWindow() const override { return 5; }
    std::string SettingsName() const override { return "页面设置"; }
};

// Teaches the asset system to read these files.
void RegisterFrameworkAssets(engine::Assets& assets);

}  // namespace Taplo
