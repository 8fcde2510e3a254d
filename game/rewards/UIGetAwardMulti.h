// A prize below an arch of eight fields, over which a needle swings. An advert stops it and pays as many times as much as the
// field says.
#pragma once

#include <array>

#include "game/rewards/RewardPage.h"

namespace Taplo {

class EffMutilText;
class Node;

class UIGetAwardMulti : public RewardPage {
public:
    static constexpr const char* Path = "Awards/UIGetAwardMulti";

    static int GetPointIndex(float angle);  // the field at which the needle points; degrees, to the left of upright

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;
    void OnStart() override;
    void OnBtnClaim() override;

private:
    Task<> OnBtnAd();
    void FlyToAmount(engine::Label& field, float seconds);

    static constexpr std::size_t kFields = 8;
    std::array<int, kFields> _curMultiples{};  // in tenths
    std::array<Ref<engine::Label>, kFields> _multipleTexts;
    Ref<Node> _pointNode;  // the needle
    Ref<EffMutilText> _effText;
};

}  // namespace Taplo
