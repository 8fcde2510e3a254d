// The page that frames the board: the words that praise a combo, and the three boosters. It stays open as long as the game
// runs; everything else opens above it.
#pragma once

#include <array>

#include "game/config/RewardType.h"
#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class Label;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class Button;

class UITileGame : public PageBase {
public:
    static constexpr const char* Path = "TileMatchGame/UITileGame";

    void RefreshItemCounts();  // of the boosters
    void PlayComobo(int combo);
    Task<> PreparePraise();  // its large letters, so that no frame waits for them later
    void Update() override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void BindCom();
    void FitScreen();
    void ShowCards();
    void RegisterFlyTargets();
    void OnTileMatch();
    void HidePraise();
    void OnBtnUndo();
    void OnBtnHint();
    void OnBtnRefresh();
    // Counts a booster that has worked; one that found nothing to do costs nothing and says why.
    void Settle(RewardType booster, Ref<Button> button, bool hasWorked, std::string_view whyNot);

    Ref<engine::RectLayout> _topTr, _buttomTr;
    Ref<engine::Label> _undoNumTxt, _hintNumTxt, _refreshNumTxt;
    Ref<engine::SceneObject> _gachaBtn, _scCardBtn;
    Ref<engine::Image> _progressScCardImg;
    Ref<engine::SkeletonView> _ziSpine;
    Ref<Button> _undoBtn, _hintBtn, _refreshBtn;
};

}  // namespace Taplo
