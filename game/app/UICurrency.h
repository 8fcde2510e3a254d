// The currency bar: what the player owns, the level, and the ways to shop, pause and settings. It stays open over the game.
#pragma once

#include <vector>

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
}

namespace Taplo {

class BalanceText;
class Button;
class CurrencyPanel;
class EffAddNum;
class Node;
class Pool;

class UICurrency : public PageBase {
public:
    static constexpr const char* Path = "Common/UICurrency";

    void Show(float seconds);  // from above
    void Hide();
    bool IsBeforePages() const;  // a part of it, for what flies there

    void Update() override { RegisterFlyTargets(); }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void BindCom();
    Task<> ComeWithGame();
    void RegisterFlyTargets();
    void RefreshLevel();
    void GameFlyDiamond(int change);

    void RemainNone() { ShowPanels(false); }
    void RestoreAll() { ShowPanels(true); }
    void ShowPanels(bool areShown);

    void OnLevelClick();

    Ref<Node> _topNode;
    std::vector<CurrencyPanel*> _panels;
    Ref<engine::SceneObject> _diamondPanel, _diamondImage, _getDiamondSpine, _coinPanel, _coinImage, _goldImage, _moreButton;
    Ref<BalanceText> _diamondText;
    Ref<engine::Label> _levelText;
    Ref<Button> _levelButton;
    Ref<Pool> _poolFly;
    Ref<EffAddNum> _lastChange;
};

}  // namespace Taplo
