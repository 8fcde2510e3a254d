// Base of the configuration tables: prizes, prices, tasks and texts that designers edit.
#pragma once

#include "engine/assets/Asset.h"
#include "game/framework/core/SystemLanguage.h"

namespace Taplo {

class CfgBase : public engine::Asset {
public:
    virtual void OnLoaded() {}                       // prepares the rows, once
    virtual void ApplyLanguage(SystemLanguage) = 0;  // puts that language's values in place
};

}  // namespace Taplo
