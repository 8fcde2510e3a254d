// What the player sees while the game starts: the name, and a bar that fills in four seconds.
#pragma once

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

    void Update() override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void BindCom();
    void StartProgress();
    void OnProgressEnd();
    void OnRetryBtn();

    static constexpr float kPatience = 20;  // seconds until the player is told that something is wrong

    Ref<Node> _logoNode, _progressNode;
    Ref<engine::Label> _loadingText;
    Ref<engine::SceneObject> _failedNode;
    Ref<Button> _retryBtn;
    bool _waitingForGame = true;
    bool _progressDone = false;
    float _waited = 0;
};

}  // namespace Taplo
