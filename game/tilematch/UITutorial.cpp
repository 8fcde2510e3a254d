#include "game/tilematch/UITutorial.h"

#include <algorithm>

#include "engine/draw/Graphic.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/data/LocalizationText.h"
#include "game/data/PlayerPrefsData.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/tilematch/BoardManager.h"
#include "game/ui/page/Bind.h"
#include "game/ui/widgets/Button.h"
#include "game/ui/widgets/GuideMask.h"

namespace Taplo {

static const auto type = engine::Describe<UITutorial>("UITutorial").Is<PageBase>().Page();

struct UITutorial::Step {
    int tile;  // counted from the end of the map, where the deal puts three alike
    std::string_view tip;
};

const UITutorial::Step UITutorial::kSteps[] = {
    {6, "Collect three bricks to eliminate them!"},
    {2, "Bright tiles are free. The dark ones wait until nothing lies on them."},
    {4, "The tray holds seven tiles. When it is full, the level is over."},
};

void UITutorial::OnCreate() {
    static constexpr Elements kElements{
        Element<&UITutorial::_guideMask>("mask_tr/window_tr"),
        Element<&UITutorial::_tipTxt>("tip_node/tip_txt"),
        Element<&UITutorial::_nextBtn>("next_btn"),
        Element<&UITutorial::_closeBtn, &UITutorial::Leave>("close_btn"),
    };
    Bind(*this, kElements);
    _nextBtn->pointerDown.AddListener([this] { OnBtnNext(); });  // tiles don't wait for the finger to lift
}

void UITutorial::OnStart() {
    _step = nullptr;
    Appear();
}

// The board says what is still to do, whatever has happened to it meanwhile.
void UITutorial::Update() {
    const auto* step = std::ranges::find_if(kSteps, &UITutorial::TileOf);
    if (step == std::end(kSteps)) return Leave();
    const engine::SceneObject& tile = TileOf(*step)->Object();
    _nextBtn->Object().SetWorldPosition(tile.WorldPosition());
    _nextBtn->Object().SetLocalScale(tile.World().a / Object().World().a);
    if (step != _step) Show(*step);
}

TileInGame* UITutorial::TileOf(const Step& step) {
    const TileBoard* rules = BoardManager::instance->Rules();
    const TileId tile = rules ? TileId(rules->TileCount() - step.tile) : kNoTile;
    return tile >= 0 && rules->IsFree(tile) ? BoardManager::instance->Tile(tile) : nullptr;
}

void UITutorial::Show(const Step& step) {
    _step = &step;
    PlayerPrefsData::SetTutorial(false);
    _guideMask->SetGuide(*_nextBtn->Get<engine::Graphic>());
    LocalizationText::Show(*_tipTxt, step.tip);
    SoundHelper::Instance.PlaySound(SoundHelper::GuideShow);
}

void UITutorial::OnBtnNext() {
    if (TileInGame* tile = _step ? TileOf(*_step) : nullptr) BoardManager::instance->Touch(*tile);
}

}  // namespace Taplo
