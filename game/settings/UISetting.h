// Sound, music, vibration and language, and the ways to what players can read and ask.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
}

namespace Taplo {

class Button;
class Switch;

class UISetting : public PageBase {
public:
    static constexpr const char* Path = "UISettings/UISetting";

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    void PlaceRows();
    void RefreshView();
    void OnBtnSound();
    void OnBtnMusic();
    void OnBtnVibration();
    void OnBtnPlayData();
    void OnBtnContact();

    Ref<engine::RectLayout> _rootNode, _linksImg;
    Ref<engine::Label> _versionTxt;
    Ref<Switch> _soundBtn, _musicBtn, _vibrationBtn, _playDataBtn;
    Ref<Button> _contactBtn, _reviewBtn, _privacyBtn, _termsBtn, _closeBtn;
};

}  // namespace Taplo
