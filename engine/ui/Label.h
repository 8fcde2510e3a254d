// Text in the interface.
//
//     + Label   style=title text="Settings"
//     + Label   size=44 color=#5b3a1e align=top-left outline=#ffffff outlineWidth=6 font=Text
//
// All keys stand in TextStyles.cpp. `style` comes first: it sets everything that the style says.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/draw/Graphic.h"
#include "engine/draw/Text.h"

namespace engine {

class Label : public Graphic {
public:
    Label() { isTouchable = false; }

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    const TextStyle& Style() const { return _style; }
    TextStyle& EditStyle();  // the text is laid anew

    // Told of every label that a file gives a text. A game that speaks several languages translates it there, unless the file
    // says translates=no.
    static inline std::function<void(Label&)> onFileText;
    bool translates = true;

    // Numbers that change often, in the player's language (NumberText.h). Any text shows its digits without new pictures; this
    // one needs no string either.
    void SetNumber(std::int64_t value, std::string_view sign = {});
    void RefreshNumber();  // after a change of the language

    Vec2 PreferredSize() const;  // what the text needs in the rectangle's width, or in one line where it does not wrap
    const TextLayout& Layout() const;

    bool Prepare() override;
    void Paint(Painter& painter, const Color& tint) override;
    Box WorldBounds() const override;

private:
    void Show(std::string_view text);
    void Change();
    bool IsLaid() const;
    void MarkLaid() const;
    Box LocalRect() const;

    std::string _text, _sign;
    std::optional<std::int64_t> _number;
    TextStyle _style;
    mutable TextLayout _layout;
    mutable Vec2 _laidSize;
    mutable std::uint32_t _laidVersion = 0;
    bool _isBeingDrawn = false;  // its letters, by workers
    mutable Vec2 _preferred;
    mutable float _measuredWidth = 0;
    mutable std::uint32_t _measuredVersion = 0;
    Vec2 _lastPixel;  // where it was painted last
};

}  // namespace engine
