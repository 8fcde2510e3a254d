// Whatever shows something in the player's language. It registers nowhere: RegionLocaleMgr finds it on the active objects
// of the scene and tells it when another language is in place.
#pragma once

namespace Taplo {

class ILanguageListener {
public:
    virtual ~ILanguageListener() = default;
    virtual void OnLanguageUpdate() = 0;
};

}  // namespace Taplo
