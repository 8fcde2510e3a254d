// A line of text that the player edits.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"

namespace engine {

enum class Key;
class Image;
class Label;

class InputField : public Component {
public:
    Ref<Label> label;
    Ref<Label> placeholder;  // shows while the field is empty
    int characterLimit = 100;
    bool isInteractable = true;
    std::function<void(const std::string&)> onChanged;  // by the player
    std::function<void(const std::string&)> onSubmit;   // Enter, or the field is left

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    bool IsSelected() const { return _isSelected; }

    void Created() override;
    void Update() override;  // the blinking caret
    void Disabled() override;
    unsigned Taking() const override { return TakesPress | TakesClick | TakesSelect; }
    void PointerClick(const PointerEvent& event) override;
    void Selected(const PointerEvent& event) override;
    void Deselected() override;

private:
    struct KeyHandler;
    bool IsInteractable() const;
    void Type(std::string_view text);
    bool Press(Key key);
    void Erase(std::size_t first, std::size_t last);
    void Replace(std::string text, std::size_t caret);
    void Listen(bool on);
    void Show();
    void ShowCaret();

    std::string _text;
    std::size_t _caret = 0;  // in bytes, always between characters
    Ref<Image> _caretImage;
    float _blink = 0;
    bool _isSelected = false;
};

}  // namespace engine
