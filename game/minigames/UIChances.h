// Every prize of a game of chance, and how likely each is, straight from the game's table. The small "i" of the game opens it.
#pragma once

#include "game/config/PrizeDraw.h"
#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class LayoutGroup;
}  // namespace engine

namespace Taplo {

class Button;
class GameOfChance;

class UIChances : public PageBase {
protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;  // the game's name
    void OnStart() override { AppearInParts(); }
    void OnTapBeside() override { Leave(); }

private:
    void FillList(const GameOfChance& game);
    static void FillRow(const engine::SceneObject& row, const Prize& prize, const GameOfChance& game);

    Ref<engine::RectLayout> _rootNode;
    Ref<engine::Image> _gameImg;
    Ref<engine::LayoutGroup> _rows;
    Ref<engine::SceneObject> _row;
    Ref<Button> _closeBtn;
};

}  // namespace Taplo
