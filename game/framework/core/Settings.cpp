#include "game/framework/core/Settings.h"

#include "game/framework/util/JsonFields.h"

namespace Taplo {

namespace {

void Read(JsonFields& from, DataSettings& to) {
    from("dataRootPath", to.dataRootPath)("isAesCrypted", to.isAesCrypted)("aesCryptKey", to.aesCryptKey);
}

void Read(JsonFields& from, CfgSettings& to) {
    from("cfgAssetsLoadPath", to.cfgAssetsLoadPath)("localFontsLoadPath", to.localFontsLoadPath);
}

void Read(JsonFields& from, PageSettings& to) {
    from("isClearUIOnSceneUnload", to.isClearUIOnSceneUnload);
    from("isUICameraTargetLayerMask", to.isUICameraTargetLayerMask)("uiLayer", to.uiLayer);
}

void Read(JsonFields& from, ResSettings& to) { from("netResCachePath", to.netResCachePath); }

template <class... Kinds>
void RegisterAll(engine::Assets& assets) {
    (RegisterSettings<Kinds, &Read>(assets), ...);
}

}  // namespace

void RegisterFrameworkAssets(engine::Assets& assets) {
    RegisterAll<DataSettings, CfgSettings, PageSettings, ResSettings>(assets);
}

}  // namespace Taplo
