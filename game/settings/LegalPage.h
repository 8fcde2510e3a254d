// The privacy policy and the terms of use: two documents on one kind of page. Their texts, in English only, stand in
// assets/texts/UISettings; what only the publisher knows comes from PublisherSettings.
#pragma once

#include <array>

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
}

namespace Taplo {

class Button;

class LegalPage : public PageBase {
protected:
    LegalPage(std::string name, int headingSize) : _name(std::move(name)), _headingSize(headingSize) {}

    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

private:
    Task<> Fill(engine::Completion<> isViewFull);

    const std::string _name;
    const int _headingSize;
    Ref<engine::SceneObject> _languageTxt;  // tells players of other languages that the text is in English
    std::array<Ref<engine::Label>, 8> _paragraphs;
    Ref<Button> _closeBtn;
};

class UIPrivacy : public LegalPage {
public:
    UIPrivacy() : LegalPage("UIPrivacy", 50) {}
};

class UITerms : public LegalPage {
public:
    UITerms() : LegalPage("UITerms", 40) {}
};

}  // namespace Taplo
