// An advert of our own: a poster, and a card that says what there is to get, how long it takes and what closing costs. The game
// stands still behind it.
#pragma once

#include <optional>

#include "game/platform/ads/AdPrize.h"
#include "game/platform/ads/Standstill.h"
#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class Button;

class UIHouseAd : public PageBase {
public:
    // True when the time is over, false when the player has closed it before.
    Task<bool> WaitForEnd() const { return _end.GetTask(); }

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;  // type and amount of the prize; nothing for an advert without a reward
    void OnStart() override;
    void OnClosed() override;
    void OnBackKey() override;

private:
    void ShowPrize(AdPrize prize);
    void MovePoster();
    static void DealOut(engine::SceneObject& postcard, engine::Vec2 stack);
    Task<> CountDown();
    void OnTimeOver();
    void ShowEarned();
    void OnCloseBtn();

    static constexpr float kSeconds = 12;

    bool _hasPrize = false;
    std::optional<Standstill> _standstill;
    engine::Completion<bool> _end;

    Ref<engine::SceneObject> _poster, _card, _ring, _done, _rewardNode, _freeNode;
    Ref<engine::Image> _ringImg, _prizeImg;
    Ref<engine::Label> _secondsTxt, _getTxt, _amountTxt, _closeTxt;
    Ref<Button> _closeBtn, _claimBtn;
};

}  // namespace Taplo
