// What the player sees while the game starts: the name, and a bar that fills in four seconds.
#pragma once

#include <string>

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
}

namespace Taplo {

class Button;
class Node;

class UILoading : public PageBase {
public:
    static constexpr const char* Path = "Loading/UILoading";

    static Task<> Show();  // unless it is open already
    void Update() override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnBackKey() override {}

private:
    void BindCom();
    Task<> LayMeadow();
    void StartProgress();
    void OnProgressEnd();
    void ShowFailure(const std::string& reason);
    void OnRetryBtn();
    void FadeAway();

    static constexpr float kPatience = 20;  // seconds until the player is told that it takes longer than it should
    static constexpr float kFade = 0.25f;

    Ref<Node> _logoNode, _progressNode;
    Ref<engine::Label> _loadingText, _reasonText;
    Ref<engine::SceneObject> _picture, _firstImg, _slowNode, _failedNode;
    Ref<Button> _retryBtn;
    bool _waitingForGame = true;
    bool _progressDone = false;
    float _waited = 0;
};

}  // namespace Taplo
