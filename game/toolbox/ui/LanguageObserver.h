// Base of components that follow the language of the configuration tables.
#pragma once

#include "engine/scene/Component.h"
#include "game/framework/core/SystemLanguage.h"

namespace Taplo {

class LanguageObserver : public engine::Component {
public:
    void Created() final;

protected:
    virtual void InitObserver() = 0;  // once, before the first language
    virtual void OnLanguageChanged(const SystemLanguage& language) = 0;
};

}  // namespace Taplo
