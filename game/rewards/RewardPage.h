// Base of the pages that hand out a prize. It is noted before its page opens, so that nothing can happen to it:
//
//     _data->NotePrize(RewardType::Diamond, 500);  // _data is a PrizeRecord
//     co_await RewardPage::Show(*_data, UICommonReward::Path, "dailyTask");
//
// The page pays from that record: when the player claims the prize, or else when the page closes, whoever closes it.
#pragma once

#include <string>

#include "engine/tween/Tween.h"
#include "game/data/PrizeRecord.h"
#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
}

namespace Taplo {

class Button;

class RewardPage : public PageBase {
public:
    // Completes when the player is done with it, or when it cannot open. The prize is paid by then.
    static Task<> Show(PrizeRecord& record, std::string path, std::string fromType);

protected:
    void OnOpen(const PageArgs& args) override;  // what the prize is for, and the record that holds it
    void OnStart() override;
    void OnHide() override;
    void OnClosed() override;
    void OnBackKey() override { OnBtnClaim(); }

    virtual void OnBtnClaim() { Claim().Forget(); }

    // --- For pages that make more of it ---
    void Multiply(int tenths);  // at once: whatever happens now, the player gets that. The buttons leave
    void ButtonsLeave();
    void TakePrize();               // shows what the record holds by now
    void CountUp(float delay = 0);  // to the amount
    Task<> Claim();                 // pays; icons fly to where they are counted, and with the last of them the page goes
    virtual void Pay(float delay);  // until the icons land
    static void Pop(engine::Label& amount);
    static void ShowPicture(engine::SceneObject& prize, RewardType type, int amount);
    static float Send(engine::SceneObject& prize, RewardType type, int amount);  // its icons; returns when they land
    void LogClick(std::string_view scene, std::string button = {}) const;        // by itself the kind of prize

    static constexpr float kPlate = 0.45f;  // seconds until the plate for an amount has come

    // What a page has of these, it binds.
    Ref<engine::SceneObject> _prize;                            // where the icons come from; an image shows what was won
    Ref<engine::Label> _numTxt;                                 // the amount
    Ref<engine::SceneObject> _floatDiamondPs, _burstDiamondPs;  // for diamonds alone
    Ref<engine::SceneObject> _confettiPs;                       // when there is more
    Ref<Button> _claimBtn, _adBtn;

    std::string _fromType;
    Ref<PrizeRecord> _record;
    RewardType _type = RewardType::Empty;  // what the page shows, also when it has been paid
    int _amount = 0;

private:
    int _counted = 0;
    engine::Tween _counting;
};

}  // namespace Taplo
