// The level is won: shows what it brought and leads on to the next one.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class Button;

class UIFinish : public PageBase {
public:
    static constexpr const char* Path = "TileMatchGame/UIFinish";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnBackKey() override { OnBtnNext(); }

private:
    void OnBtnNext();

    Ref<engine::SkeletonView> _starsSpine;
    Ref<engine::Label> _rewardTxt;
    Ref<Button> _adClaimBtn;
};

}  // namespace Taplo
