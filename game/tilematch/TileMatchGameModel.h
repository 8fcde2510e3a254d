// What the tile game knows beyond a single board: the saved record, the score and combo of the level in play, its clock,
// and whether a pop-up covers it.
#pragma once

#include <memory>

#include "game/data/TileCategory.h"
#include "game/data/TileMatchGameData.h"
#include "game/framework/singletons/ManagerSingleton.h"

namespace Taplo {

class UITileGame;

enum class GameState { NONE, Loading, Game, Loss, Finish };

class TileMatchGameModel : public ManagerSingleton<TileMatchGameModel> {
public:
    std::unique_ptr<TileMatchGameData> data;
    engine::Ref<UITileGame> gamePage;
    GameState gameState = GameState::NONE;
    int ContinueHit = 0;  // triples in a row
    int popUpCount = 0;   // that cover the game

    void Init() override;
    void Open() override {}
    void CheckNewDay() override { data->Refresh(); }

    void StartLevel(int score = 0);
    void SetLevelGoal(int triples);
    void FillStarBar(TileCategory type);  // by a triple, in the deed that makes it
    void OnTileMatch(int combo);          // once the player sees it
    // The level number rises and the reward is noted at once: whatever happens now, the player has won.
    void SetLevelWon();
    void SetLevelLost() { gameState = GameState::Loss; }
    bool IsLevelOver() const { return gameState == GameState::Finish || gameState == GameState::Loss; }

    // Each publishes "OnFuncUpdate" the first time.
    void UnlockNiudan() { Unlock(data->IsOpenNiudan); }
    void UnlockScratchCard() { Unlock(data->IsOpenSc); }

    bool UseBooster(RewardType booster) { return data->UseBooster(booster); }

    // The full star bar's gift is credited at once; its icon lands after the delay. From here on triples pay twice as much.
    void StartBonusTime(float delay);

    void Tick();  // the level's clock, and bonus time
    bool IsRunning() const { return gameState == GameState::Game && popUpCount == 0; }

private:
    void Unlock(bool& feature);
    void OnPopUpShow() { ++popUpCount; }
    void OnPopUpHide();

    float _secondTimer = 0;
};

}  // namespace Taplo
