// The pages of a dice game that is still to come: each knows its elements and does nothing yet, and nothing opens them. Once
// their buttons do something, tag=toCome goes from their files, and the asset check looks at these buttons, too.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class Label;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class Button;
class Node;

// The board of the dice game, with what the player has above it.
class UIDice : public PageBase {
public:
    void BindCom();

private:
    Ref<Node> _rootNode, _progressCdBgNode, _finishBgNode, _finishNode;
    Ref<Button> _coinBtn, _panDiamondBtn, _pointBtn, _backBtn, _diceBtn;
    Ref<engine::Image> _coinImg, _diamondImg, _pointImg, _progressCdImg;
    Ref<engine::Label> _coinTxt, _diamondTxt, _pointTxt, _diceNumTxt, _progressCdTxt;
    Ref<engine::RectLayout> _diceGameTr;
};

// Offers more dice.
class UIDiceBuy : public PageBase {
public:
    void BindCom();

private:
    Ref<Node> _rootNode;
    Ref<engine::Image> _iconImg;
    Ref<Button> _claimBtn, _nothankBtn, _closeBtn;
};

// Offers more tickets.
class UIBuyTickets : public PageBase {
public:
    void BindCom();

private:
    Ref<Node> _rootNode, _titleNode, _awardNode;
    Ref<Button> _closeBtn, _adBtn, _freeBtn, _nothanksBtn;
    Ref<engine::SkeletonView> _lightSpine;
    Ref<engine::Image> _iconImg;
    Ref<engine::Label> _numTxt;
};

}  // namespace Taplo
