// Guards the editing of a line of text, as a player does it: taps, letters and keys through Input.
#include <gtest/gtest.h>

#include "engine/draw/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/engine/UiStage.h"

namespace engine {

class InputFieldTest : public UiStage {
protected:
    InputFieldTest() {
        auto& object = MakeTouchable("field", {0, 0}, {600, 100});
        label = &MakeRect("text", {0, 0}, {560, 80}, &object).Add<Label>();
        placeholder = &MakeRect("placeholder", {0, 0}, {560, 80}, &object).Add<Label>();
        label->EditStyle().alignX = AlignX::Left;
        field = &object.Add<InputField>();
        field->label = label;
        field->placeholder = placeholder;
        field->onSubmit = [this](const std::string& text) { submitted.push_back(text); };
        field->SetText("");
    }
    void Press(std::initializer_list<Key> keys) {
        for (Key key : keys) input.Press(key);
    }

    TextPainter texts{TextFontFolder()};
    Label *label, *placeholder;
    InputField* field;
    std::vector<std::string> submitted;
};

TEST_F(InputFieldTest, TakesTextOnlyWhileItIsSelected) {
    input.Type("no");
    EXPECT_EQ(field->Text(), "");
    EXPECT_TRUE(placeholder->IsEnabled());

    input.Tap(Pixel(0, 0));
    EXPECT_TRUE(field->IsSelected());
    EXPECT_TRUE(input.onText);  // a phone shows its keyboard for this
    input.Type("Ma");
    input.Type("ya");
    EXPECT_EQ(label->Text(), "Maya");
    EXPECT_FALSE(placeholder->IsEnabled());

    Press({Key::Enter});
    EXPECT_FALSE(field->IsSelected());
    EXPECT_FALSE(input.onText);
    EXPECT_TRUE(input.onKey.empty());
    EXPECT_EQ(submitted, std::vector<std::string>{"Maya"});
    input.Type("no");
    EXPECT_EQ(field->Text(), "Maya");
}

TEST_F(InputFieldTest, EditsWholeCharacters) {
    using enum Key;
    struct {
        const char* text;
        std::initializer_list<Key> keys;
        const char* typed;
        const char* result;
    } cases[] = {
        {"Maya", {Backspace}, "", "May"},
        {"Maya", {Left, Left, Backspace}, "", "Mya"},
        {"Maya", {Home, Delete}, "K", "Kaya"},
        {"Maya", {Home, Backspace, End, Delete}, "!", "Maya!"},
        {"Zoé", {Backspace}, "ë", "Zoë"},
        {"Юля", {Left, Delete, Left}, "ж", "Южл"},
        {"क्षत्रिय", {Backspace, Backspace}, "", "क्ष"},
        {"क्षत्रिय", {Home, Right}, "-", "क्ष-त्रिय"},
        {"", {Backspace, Delete, Left, Right}, "a\nb", "ab"},
    };
    for (auto& [text, keys, typed, result] : cases) {
        field->SetText(text);
        input.Select(&field->Object());
        Press(keys);
        input.Type(typed);
        EXPECT_EQ(field->Text(), result) << text;
        EXPECT_EQ(label->Text(), result);
        input.Select(nullptr);
    }
}

TEST_F(InputFieldTest, KeepsToItsLimit) {
    field->characterLimit = 4;
    input.Tap(Pixel(0, 0));
    for (const char* letter : {"ज", "ा", "न", "क", "ी", "é", "x"}) input.Type(letter);
    EXPECT_EQ(field->Text(), "जानकीé");

    auto& other = MakeTouchable("other", {0, 300}, {600, 100}).Add<InputField>();
    input.Tap(Pixel(0, 300));
    for (int i = 0; i < 1000; ++i) input.Type("w");
    EXPECT_LE(other.Text().size(), 100u) << "every field has one";
}

TEST_F(InputFieldTest, TakesNothingWhileItsGroupIsLocked) {
    auto& group = field->Object().Add<CanvasGroup>();
    input.Tap(Pixel(0, 0));
    input.Type("a");
    group.isInteractable = false;
    input.Type("b");
    Press({Key::Backspace});
    EXPECT_EQ(field->Text(), "a");
    Press({Key::Enter});
    input.Tap(Pixel(0, 0));
    EXPECT_FALSE(field->IsSelected());
}

TEST_F(InputFieldTest, PutsTheCaretWhereItIsTapped) {
    field->SetText("WWWW");
    float letter = texts.Measure("W", label->Style()).x;
    input.Tap(Pixel(-280 + 2.1f * letter, 0));
    input.Type("-");
    EXPECT_EQ(field->Text(), "WW-WW");
    input.Tap(Pixel(290, 0));
    input.Type("!");
    EXPECT_EQ(field->Text(), "WW-WW!");
}

TEST_F(InputFieldTest, LetsGoWhenItVanishes) {
    input.Tap(Pixel(0, 0));
    field->Object().Destroy();
    Steps(0.02f);
    EXPECT_FALSE(input.onText);
    EXPECT_TRUE(input.onKey.empty());
    input.Type("a");
    Press({Key::Enter});
}

}  // namespace engine
