// Points at the way to the collection.
#pragma once

#include "game/guides/GuideLayer.h"

namespace Taplo {

class UITutorialFragmentEnter : public GuideLayer {
public:
    static constexpr const char* Path = "Fragment/UITutorialFragmentEnter";

protected:
    void OnBtnNext() override;
    void OnBtnClose() override;
};

}  // namespace Taplo
