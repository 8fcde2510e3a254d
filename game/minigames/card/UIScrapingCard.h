// The page of the Surprise Card. However it ends, everything on the card is paid.
#pragma once

#include <array>

#include "game/minigames/card/ScratchCard.h"
#include "game/rewards/RewardPage.h"

namespace engine {
class SkeletonView;
}

namespace Taplo {

class GameTitle;
class RewardItem;
class Scratchers;

class UIScrapingCard : public RewardPage {
protected:
    void OnCreate() override;
    void OnOpen(const PageArgs&) override;
    void OnStart() override;
    void OnClosed() override;
    void OnBackKey() override;

private:
    Task<> Unlock();
    Task<> ShowButtons();
    void HideHand();
    Task<> ScrapingFinish();  // the rest of the paper flies off, and what lay below is the player's

    std::array<Ref<RewardItem>, ScratchCard::kCells> _rewardItems;
    Ref<Scratchers> _scratchers;
    Ref<engine::SceneObject> _hand, _sum;
    Ref<GameTitle> _title;
    Ref<engine::SkeletonView> _lockSpine;
    Ref<engine::Label> _descTxt;
    Ref<Button> _closeBtn, _nothanksBtn;
};

}  // namespace Taplo
