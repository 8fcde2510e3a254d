#include "game/framework/core/Settings.h"

#include "game/framework/util/JsonFields.h"

namespace Taplo {

namespace {

void Read(JsonFields& from, DadorSettings& to) {
    from("resManager", to.resManager)("otherManagers", to.otherManagers)("hotFix", to.hotFix);
    from("customerDefineSymbols", to.customerDefineSymbols);
}

void Read(JsonFields& from, DataSettings& to) {
    from("dataRootPath", to.dataRootPath)("isAesCrypted", to.isAesCrypted)("aesCryptKey", to.aesCryptKey);
}

void Read(JsonFields& from, CfgSettings& to) {
    from("cfgAssetDir", to.cfgAssetDir)("cfgCodeNamespace", to.cfgCodeNamespace);
    from("cfgAssetsLoadPath", to.cfgAssetsLoadPath)("localFontsLoadPath", to.localFontsLoadPath);
}

void Read(JsonFields& from, ResSettings& to) {
    from("aaRootAssetPath", to.aaRootAssetPath)("netResCachePath", to.netResCachePath);
    from("isShowWarnning", to.isShowWarnning)("commonAssetsGroup", to.commonAssetsGroup);
}

void Read(JsonFields& from, PageSettings& to) {
    from("targetScreenSize", to.targetScreenSize)("isClearUIOnSceneUnload", to.isClearUIOnSceneUnload);
    from("orderSpace", to.orderSpace)("cameraDepth", to.cameraDepth)("cameraClearFlags", to.cameraClearFlags);
    from("isUICameraTargetLayerMask", to.isUICameraTargetLayerMask)("orthographic", to.orthographic);
    from("cameraCullingMask", to.cameraCullingMask)("uiLayer", to.uiLayer);
}

template <class... Kinds>
void RegisterAll(engine::Assets& assets) {
    (RegisterSettings<Kinds, &Read>(assets), ...);
}

}  // namespace

void RegisterFrameworkAssets(engine::Assets& assets) {
    RegisterAll<DadorSettings, DataSettings, CfgSettings, ResSettings, PageSettings>(assets);
}

}  // namespace Taplo
