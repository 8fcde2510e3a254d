// The test store's sheet: what would be bought, and a button for each way in which a purchase can end.
#pragma once

#include "game/ui/page/PageBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class Button;

class UITestStore : public PageBase {
public:
    static constexpr const char* Path = "Platform/TestStore";

    enum class Answer { Paid, Failed, Cancelled };
    Task<Answer> WaitForAnswer() const { return _answer.GetTask(); }

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;  // the product's mId
    void OnStart() override;
    void OnClosed() override { _answer.Set(Answer::Cancelled); }

private:
    void OnBuyBtn() { Give(Answer::Paid); }
    void OnFailBtn() { Give(Answer::Failed); }
    void Give(Answer answer);

    engine::Completion<Answer> _answer;
    Ref<engine::SceneObject> _sheet;
    Ref<engine::Image> _iconImg;
    Ref<engine::Label> _nameTxt, _priceTxt;
    Ref<Button> _buyBtn, _failBtn, _closeBtn;
};

}  // namespace Taplo
