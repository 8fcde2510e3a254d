// Five stars, to rate the game from the settings. Every rating, good or bad, goes on to the store.
#pragma once

#include <array>

#include "game/ui/page/PageBase.h"

namespace Taplo {

class Button;
class ReviewStar;

class UIReview : public PageBase {
public:
    static constexpr const char* Path = "UISettings/UIReview";

    void ActiveStar(int number);  // lights it and all before it; the first is 0

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnSubmit();

    int _appraiseScore = 0;  // how many are lit
    std::array<Ref<ReviewStar>, 5> _starList;
    Ref<Button> _determineBtn, _closeBtn;
};

// Lights up under the finger.
class ReviewStar : public engine::Component {
public:
    void Active(float delay);
    void Disable();

    unsigned Taking() const override { return engine::TakesHover | engine::TakesClick; }
    void PointerEnter(const engine::PointerEvent&) override;

private:
    engine::SceneObject& Icon() const { return *Object().Find("starIcon"); }
};

}  // namespace Taplo
