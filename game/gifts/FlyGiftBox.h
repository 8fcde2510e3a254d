// The page on which a present flies in and away, again and again. Its file says where; nothing closes it.
#pragma once

#include "engine/tween/Tween.h"
#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;
class Node;

class FlyGiftBox : public PageBase {
public:
    static constexpr const char* Path = "FlyGiftBox/FlyGiftBox";

    void Fly();   // with another gift, from the right
    void Stop();  // back to the right, and there it stays

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Task<> OnGiftClick();
    void OpenGift();
    void FlyAfter(float seconds);
    static void Log(std::string step);

    Ref<engine::SceneObject> _leftPos, _rightPos, _anim, _psDiamond;
    Ref<Button> _btn;
    Ref<Node> _nodeTipHand;
    bool _hasPointed = false;                             // once in a visit is enough
    engine::Sequence _flight = engine::Sequence::None();  // with the wait for the next one
};

}  // namespace Taplo
